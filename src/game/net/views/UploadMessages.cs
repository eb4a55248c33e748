namespace AzureClient;

public sealed class UploadCompleteMessage(AZData data) : AZMessage<UploadCompleteMessage>(data)
{
    public string? UploadId => response.GetString("uploadId");
    public _UploadData? UploadData => Record<_UploadData>("uploadData");
}

public class _UploadData(AZData data) : AZTypedResponse(data)
{
    public string? FileName => response.GetString("fileName");
    public string? PlayerId => response.GetString("playerId");
}
