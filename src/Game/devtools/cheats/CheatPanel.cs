using Engine;

/// <summary>
/// What a page of the developer panel writes on: one call for each line, from top to bottom. The first argument is the
/// key of a text, and the values that follow fill its blanks. After a press the page is written again, and this time
/// the call for that button returns true.
/// </summary>
public sealed partial class CheatPanel : Component
{
    public required Template title,
        group,
        note,
        line,
        button,
        danger,
        tall,
        choice,
        locked,
        toggle,
        search,
        card;
    public required ScrollView scroll;

    /// <summary>While this is set, the lines that are written can't be pressed.</summary>
    public bool IsLocked { get; set; }

    /// <summary>From now on, this many lines stand side by side.</summary>
    public void Across(int columns) => _rows.Across(columns);

    /// <summary>Begins a section.</summary>
    public void Title(string text, params object?[] values) => Alone(title, text, values);

    /// <summary>A heading over a few lines that belong together.</summary>
    public void Group(string text, params object?[] values) => Alone(group, text, values);

    /// <summary>A text that takes as many lines as it needs.</summary>
    public void Note(string text, params object?[] values) => Alone(note, text, values);

    /// <summary>A value.</summary>
    public void Line(string text, params object?[] values) => Put(line, text, values);

    public bool Button(string text, params object?[] values) => IsPressed(Put(button, text, values));

    /// <summary>A button that warns by its look.</summary>
    public bool Danger(string text, params object?[] values) => IsPressed(Put(danger, text, values));

    /// <summary>A button with two lines.</summary>
    public bool TallButton(string text, params object?[] values) => IsPressed(Put(tall, text, values));

    /// <summary>A button of a group, of which one is the chosen one.</summary>
    /// <param name="more">A key on the keyboard, for instance.</param>
    public bool Choice(string text, bool isChosen, string? more = null, params object?[] values)
    {
        PanelLine made = Put(choice, text, values);
        (made.IsSet, made.More) = (isChosen, more);
        return IsPressed(made);
    }

    /// <summary>A button that can't be pressed, with the reason.</summary>
    public void Locked(string text, string why, params object?[] values)
    {
        PanelLine made = Put(locked, text, values);
        (made.More, made.IsLocked) = (why, true);
    }

    /// <returns>Whether it is on, after its press.</returns>
    public bool Toggle(string text, bool isSet, params object?[] values)
    {
        PanelLine made = Put(toggle, text, values);
        made.IsSet = IsPressed(made) ? !isSet : isSet;
        return made.IsSet;
    }

    /// <returns>What is written in the field.</returns>
    public string Search(string written)
    {
        PanelLine made = Put(search, "cheat.search", []);
        made.Written = _typed is { } typed && typed.Id == made.Id ? typed.Text : written;
        return made.Written;
    }

    /// <summary>A button with room for a picture.</summary>
    public bool Card(Picture? picture, string text, params object?[] values)
    {
        PanelLine made = Put(card, text, values);
        made.Picture = picture;
        return IsPressed(made);
    }

    /// <summary>A label with a button for each amount.</summary>
    /// <returns>The amount that was pressed, or 0.</returns>
    public int Grants(string text, IReadOnlyList<int> amounts, params object?[] values)
    {
        const float LabelWidth = 280;
        float height = KindOf(button).Height,
            top = _rows.TakeRow(height),
            width = (View.Size.X - LabelWidth) / amounts.Count - PanelRows.Gap;
        int pressed = 0;
        PanelLine label = Make(line, text, values);
        label.Place = new(0, top);
        label.Size = new(LabelWidth, height);
        for (int i = 0; i < amounts.Count; i++)
        {
            PanelLine made = Make(button, "cheat.add", [amounts[i], text, .. values]);
            made.Place = new(LabelWidth + PanelRows.Gap + i * (width + PanelRows.Gap), top);
            made.Size = new(width, height);
            if (IsPressed(made))
                pressed = amounts[i];
        }
        return pressed;
    }

    /// <summary>Says that most of what follows works only in a run.</summary>
    public void NeedsRun()
    {
        if (!CheatManager.IsRunActiveForCheat())
            Note("cheat.needs_run");
    }

    /// <summary>Gives the screen back to the game.</summary>
    public void Close() => CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
}
