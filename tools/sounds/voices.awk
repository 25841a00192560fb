# Turns a recipe into calls of sox that make FOLDER/raw.wav. A note consists of parts: sines and bands of noise. The
# parts that begin within the same four seconds are a group, which is mixed first, since mixing all of a long piece at
# once is slow. `rise` shifts the pitches that are given as a note's name, `bend` shifts all pitches, both in semitones.
#
# In all functions, `start` and `length_` are in seconds, `f` is a frequency in Hz, and `db` a loudness in decibels.

# Returns the frequency of "440" or "C#5".
function pitch(text,    name, semitone, octave) {
    if (text !~ /^[A-G]/) return text * 2 ^ (bend / 12)
    name = substr(text, 1, 1)
    semitone = index("C D EF G A B", name) - 1 # a space stands for each black key
    octave = substr(text, length(text), 1) + 0
    if (text ~ /#/) ++semitone
    if (text ~ /^.b/) --semitone
    return 440 * 2 ^ ((octave * 12 + semitone - 57 + rise + bend) / 12) # A4, the 57th semitone from C0, has 440 Hz
}

# Adds a part. It is 64 times softer than `db` says, so that many parts can be mixed: `render` sets the final loudness.
function add(synth, effects, start, db,    group) {
    group = int(start / 4)
    if (group > last) last = group
    ++count[group]
    parts[group] = parts[group] sprintf(" -v %.6f '|sox -n -r 44100 -c 1 -p synth %s %s pad %.4f'",
                                        10 ^ (db / 20) / 64, synth, effects, start - group * 4)
}

# A sine that dies away.
function tone(start, f, length_, db, attack) {
    if (f > 18000) return
    add(sprintf("%.4f sine %.2f", length_, f), sprintf("fade l %.4f %.4f %.4f", attack, length_, length_ - attack), start, db)
}
# A sine that stays equally loud until it fades out at its end.
function held(start, f, length_, db, attack) {
    if (f > 18000) return
    if (attack > length_ / 2) attack = length_ / 2
    add(sprintf("%.4f sine %.2f", length_, f), sprintf("fade h %.4f %.4f %.4f", attack, length_, length_ * 0.45), start, db)
}
# A sine whose pitch changes from one frequency to another.
function slide(start, from, to, length_, db, attack) {
    add(sprintf("%.4f sine %.2f/%.2f", length_, from, to),
        sprintf("fade l %.4f %.4f %.4f", attack, length_, length_ - attack), start, db)
}
# Noise between two frequencies.
function hiss(start, low, high, length_, db, attack) {
    add(sprintf("%.4f whitenoise vol 0.4", length_),
        sprintf("highpass %.0f highpass %.0f lowpass %.0f lowpass %.0f fade t %.4f %.4f %.4f",
                low, low, high, high, attack, length_, length_ - attack), start, db)
}

function play(voice, start, f, len, db,    i, at) {
    if (voice == "wood") {          # a knock on birch
        tone(start, f, len, db, 0.001)
        tone(start, f * 2.76, len * 0.45, db - 9, 0.001)
        hiss(start, f * 2, f * 8, 0.012, db - 8, 0.001)
    } else if (voice == "bar") {    # a tuned wooden bar
        tone(start, f, len, db, 0.002)
        tone(start, f * 3.93, len * 0.35, db - 13, 0.001)
        tone(start, f * 9.2, len * 0.1, db - 22, 0.001)
        hiss(start, 1500, 6000, 0.008, db - 18, 0.001)
    } else if (voice == "latch") {  # iron falls into iron
        tone(start, f, len, db - 3, 0.001)
        tone(start, f * 1.59, len * 0.8, db - 6, 0.001)
        tone(start, f * 2.27, len * 0.6, db - 9, 0.001)
        hiss(start, 1200, 7000, 0.018, db - 4, 0.001)
    } else if (voice == "bell") {
        tone(start, f / 2, len, db - 9, 0.003)
        tone(start, f, len * 0.9, db, 0.002)
        tone(start, f * 1.19, len * 0.7, db - 11, 0.002)
        tone(start, f * 2, len * 0.5, db - 8, 0.002)
        tone(start, f * 2.74, len * 0.35, db - 14, 0.001)
        tone(start, f * 4.07, len * 0.2, db - 20, 0.001)
    } else if (voice == "glass") {  # struck glass
        tone(start, f, len, db, 0.001)
        tone(start, f * 2.32, len * 0.6, db - 7, 0.001)
        tone(start, f * 4.25, len * 0.3, db - 14, 0.001)
        tone(start, f * 1.004, len, db - 5, 0.001)
    } else if (voice == "drum") {
        slide(start, f * 1.6, f, len, db, 0.002)
        hiss(start, 80, 500, len * 0.3, db - 12, 0.002)
    } else if (voice == "brass") {  # a small coin
        tone(start, f, len, db, 0.001)
        tone(start, f * 1.51, len * 0.8, db - 5, 0.001)
        tone(start, f * 2.63, len * 0.5, db - 10, 0.001)
        hiss(start, 4000, 12000, 0.006, db - 14, 0.001)
    } else if (voice == "air") {    # a breath around a pitch
        hiss(start, f * 0.6, f * 1.7, len, db, len * 0.35)
    } else if (voice == "paper") {  # stiff paper moves
        hiss(start, f, f * 4, len, db, len * 0.2)
        hiss(start + len * 0.25, f * 1.5, f * 5, len * 0.15, db - 3, 0.002)
    } else if (voice == "cloth") {
        hiss(start, f, f * 3, len, db, len * 0.4)
    } else if (voice == "sand") {
        for (i = 0; i < 6; ++i) hiss(start + i * len / 8, f, f * 2, len / 4, db - i, len / 16)
    } else if (voice == "reed") {   # a pipe
        held(start, f, len, db, 0.015)
        held(start, f * 3, len, db - 13, 0.03)
        held(start, f * 5, len * 0.8, db - 20, 0.045)
        hiss(start, f * 2, f * 5, len * 0.7, db - 27, 0.02)
    } else if (voice == "horn") {
        for (i = 1; i <= 5; ++i) held(start, f * i, len, db - i * 4 + 4, 0.005 + i * 0.015)
    } else if (voice == "string") {
        add(sprintf("%.4f pluck %.2f", len, f), sprintf("lowpass 2000 fade t 0 %.4f %.4f", len, len * 0.6), start, db)
    } else if (voice == "ember") {  # crackles, the same ones every time
        srand(f)
        for (i = 0; i < 7; ++i) {
            at = start + rand() * len
            hiss(at, 1500 + rand() * 2500, 9000, 0.004 + rand() * 0.01, db - rand() * 9, 0.001)
        }
    } else {
        print FILENAME ": there is no voice " voice > "/dev/stderr"
        exit 1
    }
}

# Other scripts read these settings.
/^#/ || NF == 0 || /^(level|event|stops|unless|rises|varies)/ { next }
$1 == "loop" { loops = 1; next }
$1 == "room" { room = $2; next }
$1 == "lasts" { lasts = $2; next }
NF < 4 { print FILENAME ": isn't of the form VOICE START PITCH LENGTH: " $0 > "/dev/stderr"; exit 1 }
{ play($1, $2 + 0, pitch($3), $4 + 0, NF > 4 ? $5 + 0 : 0) }

END {
    raw = folder "/raw.wav"
    lossless = " -b 32 -e floating-point "
    for (group = 0; group <= last; ++group) {
        if (!count[group]) continue
        file = folder "/" group ".wav"
        print "sox -R" (count[group] > 1 ? " -m" : "") parts[group] lossless file
        groups = groups " '|sox " file " -p pad " group * 4 "'"
        # A loop is mixed twice, so that its end sounds on over its beginning.
        if (loops) groups = groups " '|sox " file " -p pad " group * 4 + lasts "'"
        ++mixed
    }
    if (!mixed) exit
    echo = room ? " pad 0 " sprintf("%.2f", room / 100) " reverb " room " 40 60" : ""
    # Of the two rounds, the second is the loop.
    if (loops) echo = echo " pad 0 " lasts " trim " lasts " " lasts
    else if (lasts) echo = echo " pad 0 " lasts " fade t 0 " lasts " 0.05"
    print "sox -R" (mixed > 1 || loops ? " -m -v 1" : "") groups lossless raw echo
}
