using Common;

/// <summary>A price: what is paid, as a rule the id of a currency, and how much of it.</summary>
[Engine.Record]
public class CostData
{
    [Asset] public KZMType type;
    public int count;

    public CostData() { }
    public CostData(KZMType type, int count) => (this.type, this.count) = (type, count);
}

/// <summary>A reward. The rate is its weight where one of a list is drawn.</summary>
[Pieces("id,count")]
public class RewardData
{
    [Asset] public int id;
    public int count;
    public int rate;

    public RewardData() { }
    public RewardData(int id, int count, int rate) => (this.id, this.count, this.rate) = (id, count, rate);
    public RewardData(KZMType currency, int count) : this((int)currency, count, rate: 0) { }
}
