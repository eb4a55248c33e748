using Engine;

/// <summary>Shows the picture of one of the friends whom everybody has, by her id on the back end.</summary>
public class DownloadProfile : Component
{
    public string url = "";
    public bool pixelPerfect = true;
    public Texture? default_tex;

    protected override void Start()
    {
        var picture = Get<Picture>()!;
        var friend = TOWN.TownRichFriend.Find(url);
        picture.Texture = friend?.profile ?? default_tex;
        if (friend != null && pixelPerfect) picture.MakeNatural();
    }
}

public static class DirectoryHelper
{
    /// <summary>Where a file lies among the documents of the player's folder.</summary>
    public static string pathForDocumentsFile(string filename) => Storage.PathOf("Documents/" + filename);
}
