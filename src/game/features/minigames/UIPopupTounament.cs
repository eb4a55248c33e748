using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A knockout of buildings: the player prefers one of each pair until one is left. It gives and keeps nothing.
/// </summary>
public class UIPopupTounament : UIPopup
{
    public sealed class ITEM(int id, string resource)
    {
        public readonly int id = id;
        public readonly string resource = resource;
        /// <summary>The last round in which it was drawn into a pair.</summary>
        public int round = -1;
        public bool isNotSeledted;
    }

    public sealed class GAME
    {
        public readonly List<ITEM> all_items = [];
        public int Round;
        public ITEM? Left, Right;

        public int Count => all_items.Count >> Round;
        public bool RoundIsFinished => all_items.Count(item => item.round == Round) >= Count;
        public bool GameIsFinished => Count == 1;

        public ITEM GetWinner() => all_items.Find(item => !item.isNotSeledted)!;

        /// <summary>Each entrant comes from its own slice of the list.</summary>
        public void Draw(IReadOnlyList<BuildingData> candidates, int size)
        {
            Round = 0;
            all_items.Clear();
            for (int i = 0, slice = candidates.Count / size; i < size; i++)
            {
                int first = i * slice, end = Math.Min(first + slice, candidates.Count - 1);
                var row = candidates[end > first ? Dice.Range(first, end) : first];
                all_items.Add(new(row.id, row.resource));
            }
        }

        /// <summary>Both count as lost until one is chosen.</summary>
        public void ReceiveItems()
        {
            Left = Take();
            Right = Take();

            ITEM Take()
            {
                var item = all_items.Find(item => item.round < Round && !item.isNotSeledted)!;
                item.isNotSeledted = true;
                item.round = Round;
                return item;
            }
        }
    }

    const int Services = 1, Decorations = 2, Semifinal = 4, Final = 2;
    /// <summary>Hedges and fences, floors and paths: nobody's favourites, a tile at a time.</summary>
    static readonly int[] Underfoot = [2, 3, 6];
    const float ChoiceSeconds = .35f;

    public int size = 16;
    public SceneObject start_root = null!, select_root = null!, winner_root = null!, round_root = null!;
    public Tween curtain = null!;
    public Cheer cheer = null!;

    readonly GAME game = new();
    Tweener? _choosing;

    public override void Open()
    {
        Regame();
        Begin();
    }

    public void Regame()
    {
        _choosing?.Kill();
        start_root.Active = true;
        select_root.Active = winner_root.Active = round_root.Active = false;
        curtain.PlayFromStart();
    }

    public void GameStart(Index? index)
    {
        var tables = GameDatabase.Instance;
        IReadOnlyList<BuildingData> candidates = (index != null ? index.value : 0) switch
        {
            Services => tables.building_services,
            Decorations => tables.building_decos.FindAll(deco => !Underfoot.Contains(deco.sub_category)),
            _ => tables.building_products,
        };
        if (candidates.Count == 0) return;
        if (!BitOperations.IsPow2(size)) size = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(size, Final));
        start_root.Active = false;
        game.Draw(candidates, size);
        SetDataAtUI();
        ShowRound();
    }

    void SetDataAtUI()
    {
        if (game.RoundIsFinished)
        {
            game.Round++;
            ShowRound();
        }
        winner_root.Active = game.GameIsFinished;
        select_root.Active = !game.GameIsFinished;
        if (game.GameIsFinished)
        {
            Show("img_winner", "txt_winner_name", game.GetWinner());
            SoundManager2.Instance.Play("win_big");
            cheer.Play();
            return;
        }
        game.ReceiveItems();
        Show("img_left", "txt_left", game.Left!);
        Show("img_right", "txt_right", game.Right!);
    }

    void Show(string picture, string name, ITEM item) =>
        Widgets.SetAtlasImage(picture, item.resource).SetText(name, AssetHelper.GetName(item.id));

    void ShowRound()
    {
        round_root.Active = game.Count >= Final;
        Widgets.SetText("txt_round", game.Count switch
        {
            Semifinal => Localization.Get("knockout.semifinal"),
            Final => Localization.Get("knockout.final"),
            _ => Localization.Format("knockout.round", game.Count),
        });
    }

    public void CloseRound() => round_root.Active = false;

    public void OnSelect(SceneObject obj)
    {
        if (_choosing is { Playing: true }) return;
        (obj.Name == "img_right" ? game.Right : game.Left)!.isNotSeledted = false;
        _choosing = obj.PunchScale(new(.25f, .25f, 0), ChoiceSeconds).OnFinished(OnSelectAnimationFinished);
    }

    public void OnSelectAnimationFinished()
    {
        if (Object.Active) SetDataAtUI();       // whoever has left meanwhile hears no fanfare
    }
}
