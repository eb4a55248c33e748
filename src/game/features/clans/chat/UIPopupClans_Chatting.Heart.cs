using System.Collections;
using Engine;

namespace TOWN;

// A heart that fills with each of the goods that the player gives, and flies to him when it is full.
public partial class UIPopupClans_Chatting
{
    [Record]
    public class HEART
    {
        public Widget root = null!;
        public Sprite icon = null!;
        /// <summary>Plays at each gift.</summary>
        public SceneObject particle = null!;
        /// <summary>How full the heart looks after none, one and two gifts.</summary>
        public float[] fill_amounts = [0, .4f, .6f];

        /// <summary>The gifts that it has shown.</summary>
        [Runtime] public int current_value;

        /// <summary>Hearts that the player has, and that have still to fly to their counter.</summary>
        [Runtime] public int unflown;

        public static int Cycle => Math.Clamp(TownGlobalSetting.Instance.clan.assist_reward_count, 1, 3);

        public float FillOf(int count) => fill_amounts[count % Cycle];

        public void Setting()
        {
            root.Object.Active = Clans.IsJoinClan();
            Clans.assist_count %= Cycle;
            current_value = Clans.assist_count;
            icon.Amount = FillOf(current_value);
            root.Alpha = current_value > 0 ? 1 : 0;
        }

        public System.Numerics.Vector3 GetPos() => UIPosition.Instance.GetLocalPosition(icon.Object);
    }

    const float FillSeconds = .3f;

    public HEART heart = new();
    public SceneObject tooltip = null!;
    bool isFilling;

    void HeartInit()
    {
        HeartUpdateActive(false);
        HeartCloseFunc();
        heart.Setting();
    }

    void HeartUpdate()
    {
        heart.particle.PunchScale(new(.5f), FillSeconds);
        HeartUpdateActive(true);
    }

    void HeartUpdateActive(bool on)
    {
        if (!on) StopRoutine(nameof(Fill));
        else if (!isFilling) StartRoutine(nameof(Fill));
        isFilling = on;
    }

    IEnumerator Fill()
    {
        heart.root.Alpha = 1;
        while (heart.current_value < Clans.assist_count)
        {
            float next = heart.FillOf(++heart.current_value), from = heart.icon.Amount, to = next == 0 ? 1 : next;
            for (float passed = 0; passed < FillSeconds; passed += Time.Delta)
            {
                heart.icon.Amount = from + (to - from) * passed / FillSeconds;
                yield return null;
            }
            heart.icon.Amount = to;
            if (next != 0) continue;
            yield return .5f;
            int hearts = Math.Min(heart.unflown, TownGlobalSetting.Instance.clan.assist_reward_value);
            heart.unflown -= hearts;
            UI.EarnManager.Create(KZMType.Heart, hearts, 0, heart.GetPos(), Space.Self);
            yield return .2f;
            heart.icon.Amount = 0;
            heart.root.Alpha = 0;
        }
        isFilling = false;
    }

    /// <summary>Hearts that will not fly any more have arrived. Those in the air do so by themselves.</summary>
    void HeartCloseFunc()
    {
        SceneTownCurrency.Instance.Add(KZMType.Heart, heart.unflown);
        heart.unflown = 0;
    }

    public void OnHeartPress() => tooltip.Active = true;
    public void OnHeartRelease() => tooltip.Active = false;
}
