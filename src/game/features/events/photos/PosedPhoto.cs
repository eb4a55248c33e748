using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// Takes the contest pictures of the players whom the program plays: the buildings of the theme on a beach, with somebody in front of
/// them. The same entry always gives the same picture.
/// </summary>
public class PosedPhoto : Component
{
    const float Aside = 1.75f, Lens = 24, LongestWait = 5;
    const int Width = 512, Height = 384;
    /// <summary>Far from the island, and from the stages of the models in popups.</summary>
    static readonly Vector3 Place = new(-400, -200, 0);

    static readonly string[] People =
        ["guest_mia", "guest_leo", "guest_zoe", "guest_ben", "guest_painter", "guest_honeymoon_pair", "guest_surfer", "guest_grandmother", "guest_pop_singer"];
    static readonly string[] Poses = ["wave", "dance", "idle"];
    static readonly Color[] Skies = [Color.FromBytes(143, 211, 242), Color.FromBytes(168, 220, 240), Color.FromBytes(255, 217, 176), Color.FromBytes(191, 230, 238)];

    /// <param name="taken">Gets the picture some frames later.</param>
    public static void Take(GameSparksPhotoEvent.PHOTO_DATA photo, int theme, Action<Texture> taken)
    {
        var studio = new SceneObject("posed photo") { Position = Place }.Add<PosedPhoto>();
        int draw = photo.id.Aggregate((int)(photo.version / TimeSpan.MillisecondsPerDay), (sum, letter) => unchecked(sum * 31 + letter)) & int.MaxValue;
        studio.Arrange(theme, draw);
        studio.StartRoutine(studio.Film(Skies[draw / 7 % Skies.Length], draw, taken));
    }

    void Arrange(int theme, int draw)
    {
        Put("photo_beach", Vector3.Zero, 180);
        var pieces = Collection.ItemsOf(theme).DistinctBy(item => item.id).OrderBy(item => item.type != Collection.END_TYPE)
            .Select(item => AssetHelper.GetResource(item.id)).ToList();
        int side = draw % 2 * 2 - 1;
        for (int i = 0; i < Math.Min(3, pieces.Count); i++)
        {
            float x = i switch { 0 => 0, 1 => Aside * side, _ => -Aside * side };
            Put(pieces[i], new(x, .2f, i == 0 ? .1f : -.7f), 180 + (draw / 3 % 5 - 2) * 6);
        }
        int people = 1 + draw / 11 % 2;
        for (int i = 0; i < people; i++)
        {
            var guest = Put(People[(draw / 13 + i * 4) % People.Length], new((i == 0 ? .8f : -.9f) * side, .2f, -1.5f), 180 + (i * 2 - 1) * 14 * side);
            guest.Add(new ClipPlayer { Clip = Poses[(draw / 5 + i) % Poses.Length], Offset = draw % 10 / 10f });
        }
    }

    SceneObject Put(string model, Vector3 at, float turn)
    {
        var thing = Model.Make(model, Object).Object;
        thing.Position = at;
        thing.Angles = new(0, turn, 0);
        thing.SetLayerDeep(Layers.Preview);
        return thing;
    }

    IEnumerator Film(Color sky, int draw, Action<Texture> taken)
    {
        var film = new Texture("posed photo", Width, Height);
        var camera = new SceneObject("camera", Object)
            .Add(new Camera { Mask = 1u << Layers.Preview, Target = film, Background = sky, FieldOfView = Lens, Near = 2, Far = 60 });
        camera.Aim(Place + new Vector3(0, .85f, 0), 10.5f - draw / 17 % 3, yaw: (draw / 19 % 5 - 2) * 7, pitch: 11 + draw / 23 % 3 * 4);
        // In a window models are made ready in the background.
        for (float waited = 0; waited < LongestWait && Model.Unbaked > 0; waited += Time.RealDelta) yield return null;
        yield return Wait.EndOfFrame;
        if (Screen.Visible) camera.Draw();
        using (var picture = Snapshot.Of(film)) taken(picture.ToTexture("contest picture"));
        film.Dispose();
        Object.Destroy();
    }
}
