using ECS;

namespace TOWN.ECS.Airport;

public class ITEM
{
    public int id { get; set; }
    public int count { get; set; }
    public bool complete { get; set; }
}

public struct Rank(int _value) : IComponent { public int value = _value; }
public struct Price(int _value) : IComponent { public int value = _value; }
public struct Request(List<ITEM> _list) : IComponent { public List<ITEM> list = _list; }
public struct Reward(List<ITEM> _list) : IComponent { public List<ITEM> list = _list; }
public struct Delivery(long _value) : IComponent { public long time = _value; }
public struct Arrive : IComponent;
public struct Close(long _value) : IComponent { public long time = _value; }

public struct Help(long _id, int _index) : IComponent
{
    public long id = _id;
    public int index = _index;
}
