namespace Common;

/// <summary>
/// Says on a record, or on one list of it, how its table becomes a list: which column is the key, and whether the first row of each key
/// makes a record or every row does. Records stand in ascending order of the key.
/// </summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field)]
public sealed class TableAttribute(string key) : Attribute
{
    public string Key => key;
    public bool Every;

    /// <summary>Fields by which the finished list is sorted, "map,rank", where the key alone does not give the order.</summary>
    public string Sort = "";

    /// <summary>A static method of the record that gets the finished list, for what only the whole list can tell.</summary>
    public string Then = "";
}

/// <summary>
/// Says which column fills a field; the field's type says what the cells look like: "7", "3,7,12" for a list of numbers, "10001,5" for a
/// record, "[10001,5][30012,2]" for a list of records. Several columns together make one record, or one list of numbers. "#" stands for
/// the numbers <see cref="From"/> to <see cref="To"/>, and each of them makes an element of the list: "Reward#".
/// </summary>
/// <remarks>
/// On a class or a list it fills a field that stands elsewhere: the one named by <see cref="Field"/>, or, from the pieces of one cell,
/// several of the record's own.
/// </remarks>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Field, AllowMultiple = true)]
public sealed class ColumnAttribute(params string[] names) : Attribute
{
    public string[] Names => names;
    public string Field = "";

    /// <summary>The fields that the pieces of a record fill, "id,rate,count", where it is not all of them in order; "-" is not read.</summary>
    public string Pieces = "";

    public int From = 1, To = -1;

    /// <summary>Leaves out the numbers whose first column is empty or 0.</summary>
    public bool Skip;

    /// <summary>A list needs this many values.</summary>
    public int Least;

    /// <summary>A list keeps this many values.</summary>
    public int Most = int.MaxValue;

    /// <summary>A record may end after this many pieces; the fields of the others stay as they are.</summary>
    public int Short;

    /// <summary>A record may lack pieces, and then stays as its constructor made it.</summary>
    public bool Loose;

    /// <summary>A static method that makes the value, from the text of the cell or from the whole row.</summary>
    public string Read = "";
}

/// <summary>The pieces of this record where a column does not name them itself.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class PiecesAttribute(string fields) : Attribute
{
    public string Fields => fields;
}

/// <summary>Every row of the key adds an element to this list, made from the named columns or by the element's own marks.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RowsAttribute : Attribute;

/// <summary>This field comes from another table: from its rows with the record's key.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class JoinAttribute(string table, string key) : Attribute
{
    public string Table => table;
    public string Key => key;

    /// <summary>The record's own column that names the key, where it is called otherwise.</summary>
    public string By = "";
}
