namespace AzureClient;

public class AuthenticationResponse(AZData data) : AZTypedResponse(data)
{
    public string? AuthToken => response.GetString("authToken");
    public string? DisplayName => response.GetString("displayName");
    public bool? NewPlayer => response.GetBoolean("newPlayer");
    public string? UserId => response.GetString("userId");
    public PlayerSummary? SwitchSummary => Record<PlayerSummary>("switchSummary");
}

/// <summary>The player to whom an outside account belongs already.</summary>
public class PlayerSummary(AZData data) : AZTypedResponse(data)
{
    public string? Id => response.GetString("id");
    public string? DisplayName => response.GetString("displayName");
    public bool? Online => response.GetBoolean("online");
    public AZData? ExternalIds => response.GetObject("externalIds");
    public List<string>? Achievements => response.GetStringList("achievements");
    public List<string>? VirtualGoods => response.GetStringList("virtualGoods");
}

public class AccountDetailsResponse(AZData data) : AZTypedResponse(data)
{
    public AZData? ExternalIds => response.GetObject("externalIds");
    public string? UserId => response.GetString("userId");
    public string? DisplayName => response.GetString("displayName");
    public List<string>? Achievements => response.GetStringList("achievements");
    public AZData? VirtualGoods => response.GetObject("virtualGoods");
    public AZData? Location => response.GetObject("location");
    public AZData? Currencies => response.GetObject("currencies");
    public long? Currency1 => response.GetLong("currency1");
    public long? Currency2 => response.GetLong("currency2");
    public long? Currency3 => response.GetLong("currency3");
    public long? Currency4 => response.GetLong("currency4");
    public long? Currency5 => response.GetLong("currency5");
    public long? Currency6 => response.GetLong("currency6");
    public AZData? ReservedCurrencies => response.GetObject("reservedCurrencies");
    public AZData? ReservedCurrency1 => response.GetObject("reservedCurrency1");
    public AZData? ReservedCurrency2 => response.GetObject("reservedCurrency2");
    public AZData? ReservedCurrency3 => response.GetObject("reservedCurrency3");
    public AZData? ReservedCurrency4 => response.GetObject("reservedCurrency4");
    public AZData? ReservedCurrency5 => response.GetObject("reservedCurrency5");
    public AZData? ReservedCurrency6 => response.GetObject("reservedCurrency6");
}

public class GetDownloadableResponse(AZData data) : AZTypedResponse(data)
{
    public string? Url => AzureSettings.AddressOf(response.GetString("url"));
    public string? ShortCode => response.GetString("shortCode");
    public long? Size => response.GetLong("size");
    public DateTime? LastModified => response.GetDate("lastModified");
    /// <summary>What the file must come to, as a SHA-256 in hexadecimal digits.</summary>
    public string? Hash => response.GetString("hash");
}

public class GetUploadedResponse(AZData data) : AZTypedResponse(data)
{
    public string? Url => AzureSettings.AddressOf(response.GetString("url"));
    public long? Size => response.GetLong("size");
}

public class GetUploadUrlResponse(AZData data) : AZTypedResponse(data)
{
    public string? Url => AzureSettings.AddressOf(response.GetString("url"));
}

public class GetPropertyResponse(AZData data) : AZTypedResponse(data)
{
    public AZData? Property => response.GetObject("property");
}

public class GetPropertySetResponse(AZData data) : AZTypedResponse(data)
{
    public AZData? PropertySet => response.GetObject("propertySet");
}

public class SocialDisconnectResponse(AZData data) : AZTypedResponse(data);
