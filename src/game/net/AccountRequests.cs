namespace AzureClient;

// Requests about the account itself. Those that our back end answers name their handler by an event key.

public abstract class AccountRequest<IN, OUT> : AZTypedRequest<IN, OUT>
    where IN : AccountRequest<IN, OUT> where OUT : AZTypedResponse
{
    protected AccountRequest(AZInstance? instance, string eventKey) : base(instance) => Set("eventKey", eventKey);
}

public class DeviceAuthenticationRequest : AccountRequest<DeviceAuthenticationRequest, AuthenticationResponse>
{
    public DeviceAuthenticationRequest(AZInstance? instance = null) : base(instance, "DEVICE_SIGN_IN")
    {
        var platform = (instance ?? AZ.Instance).AZPlatform;
        Set("deviceId", platform?.DeviceId);
        Set("deviceOS", platform?.DeviceOS);
        Set("deviceType", platform?.DeviceType);
        Set("operatinAZystem", platform?.Platform);
    }

    public DeviceAuthenticationRequest SetDisplayName(string displayName) => Set("displayName", displayName);
    public DeviceAuthenticationRequest SetSegments(AZRequestData segments) => Set("segments", segments);
}

public class AuthenticationRequest(AZInstance? instance = null)
    : AccountRequest<AuthenticationRequest, AuthenticationResponse>(instance, "PASS_OPEN")
{
    public AuthenticationRequest SetUserName(string userName) => Set("userName", userName);
    public AuthenticationRequest SetPassword(string password) => Set("password", password);
}

/// <summary>Signs in with the account of an outside service, or links that account.</summary>
public abstract class ConnectRequest<T>(AZInstance? instance)
    : AccountRequest<T, AuthenticationResponse>(instance, "PASS_CONNECT") where T : ConnectRequest<T>
{
    public T SetSegments(AZRequestData segments) => Set("segments", segments);
    public T SetDoNotCreateNewPlayer(bool on) => Set("doNotCreateNewPlayer", on);
    public T SetDoNotLinkToCurrentPlayer(bool on) => Set("doNotLinkToCurrentPlayer", on);
    public T SetErrorOnSwitch(bool on) => Set("errorOnSwitch", on);
    public T SetSwitchIfPossible(bool on) => Set("switchIfPossible", on);
    public T SetSyncDisplayName(bool on) => Set("syncDisplayName", on);
}

public class GameCenterConnectRequest(AZInstance? instance = null) : ConnectRequest<GameCenterConnectRequest>(instance)
{
    public GameCenterConnectRequest SetDisplayName(string displayName) => Set("displayName", displayName);
    public GameCenterConnectRequest SetExternalPlayerId(string id) => Set("externalPlayerId", id);
    public GameCenterConnectRequest SetPublicKeyUrl(string url) => Set("publicKeyUrl", url);
    public GameCenterConnectRequest SetSalt(string salt) => Set("salt", salt);
    public GameCenterConnectRequest SetSignature(string signature) => Set("signature", signature);
    public GameCenterConnectRequest SetTimestamp(long timestamp) => Set("timestamp", timestamp);
}

public class GooglePlayConnectRequest(AZInstance? instance = null) : ConnectRequest<GooglePlayConnectRequest>(instance)
{
    public GooglePlayConnectRequest SetCode(string code) => Set("code", code);
    public GooglePlayConnectRequest SetAccessToken(string accessToken) => Set("accessToken", accessToken);
    public GooglePlayConnectRequest SetDisplayName(string displayName) => Set("displayName", displayName);
    public GooglePlayConnectRequest SetRedirectUri(string uri) => Set("redirectUri", uri);
    public GooglePlayConnectRequest SetGooglePlusScope(bool on) => Set("googlePlusScope", on);
    public GooglePlayConnectRequest SetProfileScope(bool on) => Set("profileScope", on);
}

public class FacebookConnectRequest(AZInstance? instance = null) : ConnectRequest<FacebookConnectRequest>(instance)
{
    public FacebookConnectRequest SetAccessToken(string accessToken) => Set("accessToken", accessToken);
    public FacebookConnectRequest SetCode(string code) => Set("code", code);
}

public class SignInWithAppleConnectRequest(AZInstance? instance = null)
    : ConnectRequest<SignInWithAppleConnectRequest>(instance)
{
    public SignInWithAppleConnectRequest SetClientId(string clientId) => Set("clientId", clientId);
    public SignInWithAppleConnectRequest SetAuthorizationCode(string code) => Set("authorizationCode", code);
}

public class SocialDisconnectRequest(AZInstance? instance = null)
    : AccountRequest<SocialDisconnectRequest, SocialDisconnectResponse>(instance, "PASS_DISCONNECT")
{
    public SocialDisconnectRequest SetSystemId(string systemId) => Set("systemId", systemId);
}

public class AccountDetailsRequest(AZInstance? instance = null)
    : AccountRequest<AccountDetailsRequest, AccountDetailsResponse>(instance, "ACCOUNT_LINKS");

public class GetDownloadableRequest(AZInstance? instance = null)
    : AccountRequest<GetDownloadableRequest, GetDownloadableResponse>(instance, "FILE_DOWNLOAD")
{
    public GetDownloadableRequest SetShortCode(string shortCode) => Set("shortCode", shortCode);
}

public class GetPropertyRequest(AZInstance? instance = null)
    : AccountRequest<GetPropertyRequest, GetPropertyResponse>(instance, "PROPERTY_GET")
{
    public GetPropertyRequest SetPropertyShortCode(string shortCode) => Set("propertyShortCode", shortCode);
}

public class GetUploadUrlRequest(AZInstance? instance = null)
    : AccountRequest<GetUploadUrlRequest, GetUploadUrlResponse>(instance, "FILE_UPLOAD")
{
    public GetUploadUrlRequest SetUploadData(AZRequestData uploadData) => Set("uploadData", uploadData);
}

public class GetUploadedRequest(AZInstance? instance = null)
    : AccountRequest<GetUploadedRequest, GetUploadedResponse>(instance, "FILE_UPLOADED")
{
    public GetUploadedRequest SetUploadId(string uploadId) => Set("uploadId", uploadId);
}
