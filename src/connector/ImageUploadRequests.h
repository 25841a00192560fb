#pragma once

#include "connector/Request.h"

#include <string>
#include <vector>

namespace OstrelConnector {

// Where to post a picture other than the player's portrait, and what to post with it.
struct ImageUpload : Response {
    OptionalText url;
    OptionalText imageId;
    std::vector<KeyValue> postParameters;
    VIRTUAL_FIELDS(ImageUpload, Response, url, imageId, postParameters)
};

struct ImageLocation : Response {
    std::string imageId;
    std::string url;
    VIRTUAL_FIELDS(ImageLocation, Response, imageId, url)
};

struct ImageList : Response {
    std::vector<ImageLocation> imageLocation;
    VIRTUAL_FIELDS(ImageList, Response, imageLocation)
};

struct ImageUploadRequests {
    struct BeginUpload : Request<ImageUpload> {
        static constexpr APIAttribute Api = {.uri = "image/beginUpload", .description = "Prepares an upload request"};
        REQUEST_FIELDS(BeginUpload, Request)
    };

    struct CompleteUpload : Request<ImageLocation> {
        static constexpr APIAttribute Api = {.uri = "image/completeUpload",
                                             .description = "Completes the upload request"};
        ImageUpload imageUpload; // the answer to `BeginUpload`
        REQUEST_FIELDS(CompleteUpload, Request, imageUpload)
    };

    struct ListUploadedImages : Request<ImageList> {
        static constexpr APIAttribute Api = {.uri = "image/listUploadedImages",
                                             .description = "Returns a list of images for user"};
        REQUEST_FIELDS(ListUploadedImages, Request)
    };
};

} // namespace OstrelConnector
