using System.Runtime.CompilerServices;

namespace USER;

/// <summary>An element of a part's list that lives on a record of its own, so that it can be sent alone and keeps keys it does not know.</summary>
public abstract class IElement(IData? record)
{
    protected readonly IData @base = record ?? UserHelper.data_creator.AddInstance();

    public IData Base
    {
        get
        {
            Store();
            return @base;
        }
    }

    /// <summary>Writes into the record what the element keeps in members.</summary>
    public virtual void Store() { }

    // A property that calls these is stored under its own name.
    protected int Int([CallerMemberName] string name = "") => @base.GetInt(name) ?? 0;
    protected void Put(object value, [CallerMemberName] string name = "") => @base.Add(name, value);

    /// <summary>The nested record "data", added when it is missing.</summary>
    protected IData Inner()
    {
        if (@base.GetData("data") is { } known) return known;
        var made = UserHelper.data_creator.AddInstance();
        @base.AddData("data", made);
        return made;
    }
}
