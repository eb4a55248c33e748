using System.Numerics;
using Engine;

/// <summary>A question inside a layout, outside the stack of popups. It tells its target the answer, and only Escape hides it.</summary>
public class UIOkCancelMessageBox : Component
{
    public SceneObject? target;
    public string methodOk = "", methodCancel = "";
    public Label desc = null!;

    [Runtime] public string Desc { set => desc.Text = value; }

    public void OnOk() => Answer(methodOk);
    public void OnCancel() => Answer(methodCancel);

    void Answer(string method)
    {
        if (target != null) target.Send(method);
    }

    protected override void Update()
    {
        if (!Input.WentDown(Key.Escape)) return;
        OnCancel();
        Object.Active = false;
    }
}

/// <summary>Asks whether an upgrade is worth its price, beside what the player has.</summary>
public class UIPopupEnchant : Component
{
    public Label txtTittle = null!, txtDesc = null!, txtCoin = null!;

    SceneObject? receive;
    string method = "";

    public void Open(string tittle, int price, long coin, SceneObject? receiver, string method)
    {
        Object.Active = true;
        receive = receiver;
        this.method = method;
        txtTittle.Text = tittle;
        txtDesc.Text = Localization.Format("1065 Improve it for {0} gold?", Figures.Number(price));
        txtCoin.Text = $"{Math.Max(0, coin):N0}";
    }

    /// <summary>The back key: nothing is bought.</summary>
    public void OnClick() => Object.Active = false;

    public void OnOk()
    {
        Object.Active = false;
        if (receive != null) receive.Send(method);
    }
}

/// <summary>A tooltip that pops up and goes when the pointer is let go.</summary>
public class UIPanelTooltip : Component
{
    public Tween tweener = null!;

    public void Open() => tweener.PlayFromStart();

    protected override void Update() => Object.Active = Input.AnyHeld;
}

/// <summary>A bubble with a description that follows another widget, until the back key.</summary>
public class UIPopupSkillInfo : Component
{
    public SceneObject parent = null!;
    public Label txt_desc = null!;
    public Sprite img_board = null!;

    SceneObject? target;

    public void Open(SceneObject target, string desc)
    {
        this.target = target;
        txt_desc.Text = desc;
        txt_desc.MakeNatural();
        img_board.Size = new(txt_desc.Width + 50, Math.Max(80, txt_desc.Height + 40));
    }

    /// <summary>The back key.</summary>
    public void OnClick() => Object.Active = false;

    protected override void Update()
    {
        if (target == null) return;
        var at = parent.ToLocal(target.WorldPosition);
        Object.Position = new Vector3(MathF.Max(at.X, img_board.Width / 2f), at.Y, 0);
    }
}
