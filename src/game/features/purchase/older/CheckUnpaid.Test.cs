using AzureClient;
using TOWN;

// The developers' way of booking a package without a store. No platform takes it, and our own back end refuses it.
public partial class CheckUnpaid
{
    const string VERIFICATION_ERROR_1 = "No matching virtual good can be found",
        VERIFICATION_ERROR_2 = "The signature does not match the signed data",
        VERIFICATION_ERROR_3 = "There was an error connecting to the google play service",
        VERIFICATION_ERROR_4 = "The google play public key is not configured against the game",
        VERIFICATION_ERROR_5 = "The orderId in the signedData has previously been processed",
        VERIFICATION_ERROR_6 = "The player is not authorized to perform the request",
        VERIFICATION_ERROR_7 = "The signedData is required but not provided",
        VERIFICATION_ERROR_8 = "The signature is required but not provided";

    public void VerifyVexaPurchaseTest() => GameSparksHelpers.Request("TestBuyGoodsRequest")
        .SetEventAttribute("currencyCode", GetRewardCode()).Send(OnTestReply, NetworkHelper.Patience);

    void OnTestReply(LogEventResponse reply)
    {
        if (reply.Errors?.GetString("verificationError") == "5") UsedReceipt();
        else if (reply.HasErrors) VerifyReceipt();
        else
        {
            Shop.last_purchase_time = reply.ScriptData.GetNumberOrDefault("last_purchase_time");
            InterstitialAdvertisement.is_purchaser = true;
            Succeed();
        }
    }

    public static string GetVerificationErrorString(AZData _error) => _error.GetString("verificationError") switch
    {
        "1" => VERIFICATION_ERROR_1,
        "2" => VERIFICATION_ERROR_2,
        "3" => VERIFICATION_ERROR_3,
        "4" => VERIFICATION_ERROR_4,
        "5" => VERIFICATION_ERROR_5,
        not null => "",
        _ when string.IsNullOrEmpty(_error.GetString("authentication")) => VERIFICATION_ERROR_6,
        _ when string.IsNullOrEmpty(_error.GetString("signedData")) => VERIFICATION_ERROR_7,
        _ when string.IsNullOrEmpty(_error.GetString("signature")) => VERIFICATION_ERROR_8,
        _ => "",
    };
}
