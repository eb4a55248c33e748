using Backend;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey in which pictures go to the back end and come from it.</summary>
static class TransferSteps
{
    const string Portrait = "build_ui.png";

    static byte[] Picture()
    {
        using var screen = Snapshot.OfScreen(0, 0, 64, 64);
        return screen.ToPng();
    }

    /// <summary>A JPEG of a few hundred bytes that says it is 22,000 by 22,000. A byte that only fills hides that from a careless look.</summary>
    static byte[] HeavyPicture()
    {
        using var small = Snapshot.OfScreen(0, 0, 16, 16);
        var data = small.ToJpeg(90);
        int size = data.AsSpan().IndexOf((ReadOnlySpan<byte>)[0xFF, 0xC0]) + 5;
        ((ReadOnlySpan<byte>)[0x55, 0xF0, 0x55, 0xF0]).CopyTo(data.AsSpan(size));
        return [.. data[..2], 0xFF, .. data[2..]];
    }

    /// <summary>The back end must not take it.</summary>
    [Step("player _ sends a heavy picture to the contest of theme _")]
    static void SendHeavy(string name, int theme)
    {
        var (sender, path) = (OtherPlayerSteps.Joined(name), UIGamePhotoEvent.PathOf(theme, OtherPlayerSteps.Joined(name).Id));
        string address = (string)sender.Reply("FILE_UPLOAD", sender.Body("FILE_UPLOAD", new { uploadData = new { path } }))["url"]!;
        byte[] form = [.. "--b\r\nContent-Disposition: form-data; name=\"file\"; filename=\"a.png\"\r\n\r\n"u8, .. HeavyPicture(), .. "\r\n--b--\r\n"u8];
        if (DownloadSteps.Transfer(address, form, "multipart/form-data; boundary=b").Status != 400) throw new Refusal("it was taken");
    }

    /// <summary>As if an older version had taken it.</summary>
    [Step("player _ has a heavy picture in the contest of theme _")]
    static void PlantHeavy(string name, int theme)
    {
        string player = OtherPlayerSteps.Joined(name).Id;
        using var store = Store.AsItIs(Hosting.DatabaseFile!);
        store.Run("INSERT INTO file (id, player, secret, code, data, made) VALUES ('heavy', ?1, 'heavy', ?2, ?3, 0)",
            player, UIGamePhotoEvent.PathOf(theme, player), HeavyPicture());
    }

    /// <summary>Runs a transfer that ends with one word: none when it went well.</summary>
    static void Finish(Action<Action, Action<string>> transfer)
    {
        string? word = null;
        transfer(() => word = "", why => word = why);
        Journey.Until(() => word != null, "it takes too long");
        if (word != "") throw new Refusal(word!);
    }

    [Step("put a picture into _")]
    static void Put(string path) =>
        Finish((done, failed) => FirebaseStorageUploader.Instance.RequestToUploadTexture(path, Texture.FromBytes(path, Picture()), done, failed));

    [Step("fetch the picture _")]
    static void Fetch(string path) => Finish((done, failed) => FirebaseStorageDownloader.RequestTexure(path, _ => done(), failed));

    [Step("expect no picture _")]
    static void ExpectNone(string path)
    {
        try { Fetch(path); }
        catch (Refusal) { return; }
        throw new Refusal("there is one");
    }

    /// <summary>Sends one's own, and fetches it like somebody else's, with one that does not exist before it.</summary>
    [Step("change my portrait")]
    static void ChangePortrait()
    {
        Storage.Save(Portrait, Picture());
        var portraits = GameSparksContents.Instance.download;
        portraits.UploadUserPhoto();
        Journey.Until(() => !NetWait.Instance.IsShow(), "it was not sent");
        portraits.AddItem(["nobody", GameSparksHelpers.GetPlayerID()]);
        portraits.PictureDownloadStart();
        Journey.Until(() => portraits.wait_list.Count == 0 && portraits.state == GameSparksDownload.STATE.READY, "they did not come");
        if (!portraits.user_pictures.Keys.SequenceEqual([GameSparksHelpers.GetPlayerID()])) throw new Refusal("it is another's");
    }

    [Step("send a picture of the screen")]
    static void SendScreen()
    {
        var file = new SceneObject("upload").Add<UploadFile>();
        Journey.Frames(1);
        file.UploadScreenShot();
        Journey.Until(() => file.lastUploadId != "", "it was not sent");
        file.DownloadAFile();
        Journey.Until(() => file.downloadedImage != null, "it did not come back");
        if (file.downloadedImage!.Width != Screen.Width) throw new Refusal("it is another one");
        file.Object.Destroy();
    }

    /// <summary>The picture of a notice that the sign-in has told of.</summary>
    [Step("load the picture of notice _")]
    static void LoadNotice(int index)
    {
        var notices = new SceneObject("notices").Add<GameSparksNotice>();
        Texture? picture = null;
        notices.Loaded += notice => picture = notice.image;
        notices.LoadNotice(index);
        Journey.Until(() => picture != null, "it did not come");
        notices.Object.Destroy();
    }

    /// <summary>The copies of the operator's notices that the game keeps.</summary>
    [Step("keep the notices")]
    static void KeepNotices()
    {
        var table = new SceneObject("table").Add<GameSparksNotice2>();
        table.Load();
        FirebaseStorageUse.Instance!.RequestDownload();
        Journey.Until(() => Storage.Load("MAIN_NOTICE_TABLE.xml") != null && Storage.Load("notice.png") != null, "they did not come");
        table.Object.Destroy();
    }
}
