using Engine;

/// <summary>
/// The older way of tabs, beside <see cref="UITabs"/>: toggles named with their numbers, and pages that are told "Open" and "Close".
/// </summary>
sealed class TabbedPages(SceneObject[] pages, Toggle[] tabs)
{
    int current_tab = UITabs.None;

    public void Select(int index)
    {
        Close();
        current_tab = index;
        pages[index].Active = true;
        pages[index].Send("Open");
        for (int i = 0; i < tabs.Length; i++) tabs[i].Value = i == index;
    }

    /// <summary>For the toggles' own event, which each sends when it goes on or off.</summary>
    public void Follow(Toggle toggle)
    {
        int index = StringUtility.GetIndex(toggle.Name);
        if (toggle.Value && index != current_tab) Select(index);
    }

    public void Close()
    {
        if (current_tab != UITabs.None) pages[current_tab].Send("Close");
        current_tab = UITabs.None;
    }
}
