/// <summary>The book of all buildings that the player has ever owned. Nothing is written into it yet.</summary>
public class GameSparksItemBook : GameSparksItem
{
    public void Obtain(int id, bool is_new) { }
    public List<int> GetEventItemIdList(int event_id) => GameDatabase.Instance.item_books.Find(page => page.event_id == event_id)?.items ?? [];
}
