namespace Engine;

/// <summary>
/// Lets a graphics card that is too small for its window draw the town with fewer rows, which are stretched under a sharp interface. A long
/// drawing time proves nothing, as a card with little to do runs slowly to save power. So pictures must come late for some seconds, and the card
/// must take longer for them than the processor. After a good while without any more of that, it is given more rows again.
/// </summary>
public sealed class CardPace(int height)
{
    /// <summary>Seconds that are judged as one, and the longest picture in them: a hitch is no slow card.</summary>
    const double Span = 4, LongestPicture = .1;
    /// <summary>Seconds until more rows are tried. They double each time, so that a card which cannot do it is seldom asked.</summary>
    const double FirstWait = 60;
    const int FewestRows = 900;

    // Of the window's rows. Three pixels out of two and two out of one are stretched evenly.
    static readonly float[] Shares = [1, 2 / 3f, 1 / 2f];

    int _share, _pictures;
    double _seconds, _card, _processor, _timely, _wait = FirstWait;

    public int Rows => RowsOf(_share);

    int RowsOf(int share) => (int)MathF.Round(height * Shares[share]);

    /// <summary>Takes a picture into account; all in seconds.</summary>
    /// <param name="beat">From one picture to the next, as the display and the player want them.</param>
    /// <param name="passed">Since the picture before.</param>
    public void Note(double beat, double passed, double card, double processor)
    {
        _pictures++;
        _seconds += Math.Min(passed, LongestPicture);
        _card += Math.Min(card, LongestPicture);
        _processor += Math.Min(processor, LongestPicture);
        if (_seconds < Span) return;
        double due = beat * _pictures;
        bool late = _seconds > 1.04 * due, byCard = _card > .9 * due && _card > 1.25 * _processor;
        if (!late) _timely += _seconds;
        if (late && byCard && _share + 1 < Shares.Length && RowsOf(_share + 1) >= FewestRows) Change(1);
        else if (_share > 0 && _timely > _wait)
        {
            _wait *= 2;
            Change(-1);
        }
        Pause();
    }

    void Change(int by)
    {
        _share += by;
        _timely = 0;
    }

    /// <summary>Forgets what has not been judged yet: the town was not seen, or few pictures were wanted.</summary>
    public void Pause() => (_pictures, _seconds, _card, _processor) = (0, 0, 0, 0);
}
