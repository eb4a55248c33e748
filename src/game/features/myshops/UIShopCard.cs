using System.Collections;
using Engine;

namespace TOWN;

/// <summary>A card of a personal shop (the template ShopCard), which lies face down until it is turned over.</summary>
public class UIShopCard : Component
{
    const float TurnSeconds = .4f, UniqueTurnSeconds = .8f, Edge = .01f;

    public SceneObject front = null!, back = null!;

    public void Show(bool faceUp)
    {
        StopRoutines();
        Object.Scale = System.Numerics.Vector3.One;
        ShowSide(faceUp);
    }

    /// <summary>A unique card keeps the player waiting a little longer.</summary>
    public void TurnOver(bool unique)
    {
        SoundManager2.Instance.Play(unique ? "stinger_2" : "pickup_4");
        StopRoutines();
        if (Running) StartRoutine(Turn(unique ? UniqueTurnSeconds : TurnSeconds));
    }

    IEnumerator Turn(float seconds)
    {
        for (float done = 0; done < 1; done += Time.Delta / seconds)
        {
            ShowSide(done > .5f);
            Object.Scale = new(MathF.Max(MathF.Abs(MathF.Cos(done * MathF.PI)), Edge), 1, 1);
            yield return null;
        }
        Show(faceUp: true);
    }

    void ShowSide(bool faceUp)
    {
        front.Active = faceUp;
        back.Active = !faceUp;
    }
}
