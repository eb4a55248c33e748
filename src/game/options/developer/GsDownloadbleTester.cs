using System.Collections;
using AzureClient;
using Engine;

/// <summary>For developers: fetches a file of the back end by its short code, or takes the copy that is here, and shows it.</summary>
public class GsDownloadbleTester : Component
{
    public enum State : byte { idle, running }

    [Runtime] public State state;
    public SceneObject root = null!, loadingRoot = null!, resultRoot = null!;
    public Label logLabel = null!;
    public Picture resultImage = null!;

    /// <summary>When the run began; at its end, how many seconds it took.</summary>
    float timeStamp;

    public void OnOpenPopup() => root.Active = true;
    public void OnClosePopup() => root.Active = false;
    public void OnCloseResultImage() => resultRoot.Active = false;

    public void ShowLog(string text) => logLabel.Text = text;

    void Say(string key, params object?[] values) => ShowLog(Localization.Format("tester." + key, values));

    public void OnDownloadStart(Label label)
    {
        string shortCode = label.Text.Trim();
        if (state == State.running || shortCode == "")
        {
            Say(state == State.running ? "busy" : "empty");
            return;
        }
        state = State.running;
        Say("begin", shortCode);
        timeStamp = (float)Time.RealNow;
        loadingRoot.Active = true;
        new GetDownloadableRequest().SetShortCode(shortCode).Send(reply =>
        {
            if (reply.HasErrors)
            {
                End("failed");
                return;
            }
            Say("address", reply.Url?.Split('?')[0], reply.Size, reply.LastModified);
            StartRoutine(Load(reply.ShortCode ?? shortCode, reply.Url!));
        }, NetworkHelper.Patience);
    }

    void End(string key, params object?[] values)
    {
        Say(key, values);
        loadingRoot.Active = false;
        state = State.idle;
    }

    IEnumerator Load(string name, string url)
    {
        string file = "downloads/" + Path.GetFileName(name), place = Storage.PathOf(file);
        Say("file", name, place);
        yield return null;
        var data = Storage.Load(file);
        if (data == null)
        {
            Say("fetching");
            var loading = Http.Get(url);
            while (!loading.IsCompleted) yield return null;
            if (!loading.IsCompletedSuccessfully)
            {
                End("failed");
                yield break;
            }
            Say("arrived");
            yield return null;
            data = loading.Result.Data;
            Storage.Save(file, data);
            Say("written");
        }
        else
        {
            Say("kept", place);
            yield return null;
            Say("loaded");
        }
        yield return null;
        timeStamp = (float)Time.RealNow - timeStamp;
        resultImage.Texture = Texture.FromBytes(name, data);
        resultRoot.Active = true;
        End("done", $"{timeStamp:0.00}");
    }
}
