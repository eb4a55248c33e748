using Engine;
using Line = GameSparksGuestBook.FORMAT;

namespace TOWN;

// Writing, changing and removing. All of it goes to the view that is open: the entries, or one entry's comments.
public partial class UIPopupMypageGuestbook
{
    public EDIT edit = new();
    public UIPhrasePanel auto_write = null!;

    Line? edited;

    [Record]
    public class EDIT
    {
        public SceneObject main = null!;
        public UIMessageField input = null!;
    }

    UIMessageField Field => GetIsCommentView() ? comment.input : list.input;
    Phrases ReadyPhrases => GetIsCommentView() ? Phrases.ForComments : Phrases.ForEntries;

    public void OnWrite()
    {
        if (Field.CheckInput()) Write(Field.Text, GameSparksGuestBook.FreeText);
    }

    /// <returns>False when the entry takes no more comments.</returns>
    bool Write(string text, int macro)
    {
        if (select_message is not { } entry) Book.ADD_GUESTBOOK(Target, text, macro, _ => OnEntryWritten());
        else if (entry.comments.Count < TextRules.MostReplies)
            Book.Add_COMMENT(Target, entry.message.id, text, macro, _ => OnCommentWritten(), OnEntryClosed);
        else
        {
            UIToast.Message(Localization.Get("578 No more comments possible."));
            return false;
        }
        return true;
    }

    void OnEntryWritten()
    {
        ShowList();
        list.input.Text = "";
    }

    void OnCommentWritten()
    {
        Repaint();
        comment.input.Text = "";
    }

    // Somebody else has removed the entry, or filled it up.
    void OnEntryClosed(int _)
    {
        UIToast.Message(Localization.Get("578 No more comments possible."));
        time = 0;
        Open();
    }

    public void OnEdit(SceneObject row)
    {
        edited = LineOf(row);
        edit.main.Active = true;
        edit.main.GetWidgetHelper().SetText("txt_before", edited.desc);
        edit.input.Text = "";
        edit.input.input.Focus();
    }

    public void OnGoEdit()
    {
        if (edited == null || !edit.input.CheckInput()) return;
        if (select_message == null) Book.EDIT_GUESTBOOK(Target, edited.id, edit.input.Text, OnEdited);
        else Book.EDIT_COMMENT(Target, select_message.message.id, edited.id, edit.input.Text, OnEdited);
    }

    void OnEdited()
    {
        Repaint();
        OnEditClose();
    }

    public void OnEditClose()
    {
        edited = null;
        edit.main.Active = false;
    }

    public void OnRemove(SceneObject row)
    {
        var line = LineOf(row);
        UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null, Localization.Get("582 Delete this message?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Remove(line));
    }

    void Remove(Line line)
    {
        if (select_message == null) Book.REMOVE_GUESTBOOK(Target, line.id, Repaint);
        else Book.REMOVE_COMMENT(Target, select_message.message.id, line.id, Repaint);
    }

    public void OnClip(SceneObject row) => ReadyPhrases.Keep(LineOf(row).GetMessage());

    public void OnClipForInput()
    {
        if (Field.CheckInput()) ReadyPhrases.Keep(Field.Text);
    }

    public void OnOpenAutoWrite() => auto_write.Open(ReadyPhrases, phrase =>
    {
        if (Write(phrase.Text, phrase.Macro)) auto_write.OnCloseAutoWrite();
    });
}
