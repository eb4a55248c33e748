using Engine;

namespace Game.Tests;

public class Music
{
    readonly BGMManager _music;

    public Music()
    {
        World.Reset();
        _music = BGMManager.Instance;
        World.Step();
    }

    string Playing => _music.source.Playing ? _music.source.Clip!.Name : "";

    static void Run(float seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    [Fact]
    public void The_title_leads_to_the_first_sequence_and_none_follows_itself()
    {
        var heard = new List<string>();
        for (int second = 0; second < 1500; second++, Run(1))
            if (Playing != "" && (heard.Count == 0 || _music.source.PlaybackTime < .99f)) heard.Add(Playing);
        Assert.Equal(["title", "town_day_1"], heard.Take(2));
        Assert.Contains("town_night", heard);
        Assert.DoesNotContain(heard.Zip(heard.Skip(1)), pair => pair.First == pair.Second);
        Assert.Equal(0, Log.Errors);
    }

    [Fact]
    public void A_piece_that_a_host_offers_is_played_in_the_place_of_ours()
    {
        string content = Resources.Root, offered = Directory.CreateTempSubdirectory("sunmere").FullName;
        try
        {
            string Piece(string folder, string name) => Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "sounds", "music")).FullName, name + ".song");
            File.Copy(Piece(content, "title"), Piece(offered, "introBG_1"));
            Resources.Lay(offered);
            _music.PlaySub("introBG_1", fade: false);
            Run(.1f);
            Assert.Equal(("introBG_1", Resources.Load<Sound>("sounds/music/title")!.Length), (Playing, _music.source.Clip!.Length));

            // One may be like that of ours whose place it takes. A slip costs its own sound and no other.
            File.WriteAllText(Piece(offered, "town_night"), "like town_night\ntempo 120\n");
            File.WriteAllText(Piece(offered, "medley"), "like bgm_0\nlike town_day_2\n");
            File.WriteAllText(Piece(offered, "broken"), "form A\n");
            File.WriteAllText(Piece(offered, "twin"), "like twin\n");
            File.WriteAllText(Path.Combine(offered, "sounds", "a.sfx"), "hollow tap\n");
            Resources.Lay(offered);
            Assert.Equal(["click_1", "music/medley", "music/town_night"],
                new[] { "click_1", "hollow", "music/broken", "music/medley", "music/town_night", "music/twin" }
                .Where(name => Resources.Load<Sound>("sounds/" + name) != null));
        }
        finally
        {
            Resources.Use(content);
            Directory.Delete(offered, recursive: true);
        }
    }

    [Fact]
    public void A_story_piece_loops_until_an_advertisement_ends()
    {
        _music.PlaySub("unknown", fade: true);
        _music.PlaySub("introBG_1", fade: true);
        Run(.2f);
        Assert.Equal("title", Playing);
        Assert.InRange(_music.source.Volume, .01f, .5f);
        Run(300);
        Assert.Equal("introBG_1", Playing);
        _music.AdStart();
        _music.AdEnd();
        Run(.1f);
        Assert.Equal("", Playing);
        Run(.2f);
        Assert.StartsWith("town_", Playing);
        Assert.Equal(1, _music.source.Volume);
    }

    [Fact]
    public void Music_that_is_switched_off_stays_silent_whatever_fades()
    {
        _music.SpecialBGMVolumeDown();
        _music.SpecialBGMVolumeUp();
        Run(1);
        _music.VOLUME_BGM_SET(0);
        SoundManager2.Instance.VOLUE_SET(0);
        var ferry = new TOWN.BuildingWorkResortShip.MODEL { source = new SceneObject("ferry").Add<AudioSource>() };
        ferry.PlaySound();
        Assert.Equal(0, ferry.source!.Volume);
        bool island = false;
        for (int second = 0; second < 400; second++, Run(1))
        {
            island |= _music.deco_source.Playing;
            Assert.Equal((0, 0), (_music.source.Volume, _music.deco_source.Volume));
        }
        Assert.True(island);
        // Nor does the music step back for sounds that nobody hears.
        _music.VOLUME_BGM_SET(1);
        float softest = 1;
        for (int second = 0; second < 400; second++, Run(1)) softest = MathF.Min(softest, _music.source.Volume);
        Assert.Equal(1, softest);
        _music.VOLUME_BGM_SET(0);
        // The island's sounds are as soft as all others.
        SoundManager2.Instance.VOLUE_SET(.1f);
        float loudest = 0;
        for (int second = 0; second < 400; second++, Run(1)) loudest = MathF.Max(loudest, _music.deco_source.Volume);
        Assert.Equal(.1f, loudest, .001f);
    }
}
