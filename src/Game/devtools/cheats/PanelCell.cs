using System.Text.RegularExpressions;
using Engine;

/// <summary>Shows a line of the developer panel. Each kind of line has a template of its own.</summary>
public sealed partial class PanelCell : Component
{
    public required Text label;

    /// <summary>A key on the keyboard, or why it is locked.</summary>
    public Text? more;
    public Image? picture;

    /// <summary>Shown while the line is the chosen one.</summary>
    public Box? chosen;

    /// <summary>Room left free above it.</summary>
    public float above;

    Touchable? _touchable;
    Box _labelBox = null!; // Found in Created.
    string? _more;
    float _besideMore;

    internal event Action<LineId>? Pressed;
    internal event Action<LineId, string>? Typed;

    internal Template? Kind { get; set; }
    internal LineId? Shows { get; private set; }
    internal bool IsNeeded { get; set; }
    internal TextField? Field { get; private set; }

    internal void Show(PanelLine? line)
    {
        IsNeeded = line is not null;
        Object.IsOn = IsNeeded;
        bool isOther = Shows != line?.Id;
        Shows = line?.Id;
        if (line is null)
            return;
        Box box = Object.Need<Box>();
        box.at = new(new(0, 1), new(line.Place.X, -line.Place.Y));
        box.pivot = new(0, 1);
        box.size = line.Size;
        box.fitHeight = false;
        if (isOther)
        {
            label.Show(line.Id.Text, Array.ConvertAll(line.Values, Breakable));
            // Demos find the line by this name, however wide the window is.
            Object.Name = string.Join(' ', [line.Id.Text, .. line.Values]);
        }
        if (more is { } beside && _more != (line.More ?? ""))
            ShowMore(beside, line.More ?? "");
        if (picture is not null)
        {
            picture.picture = line.Picture;
            picture.Object.IsOn = line.Picture is not null;
        }
        if (chosen is not null)
            chosen.Object.IsOn = line.IsSet;
        if (_touchable is not null)
            _touchable.isPressable = !line.IsLocked;
        (_touchable as Toggle)?.Set(line.IsSet, tell: false);
        if (Field is { IsBeingWritten: false } field && field.Written != line.Written)
            field.Written = line.Written;
    }

    /// <summary>
    /// Long names in code have no blanks: "WhiteNightSnowfield" may go on in the next line wherever a word begins.
    /// </summary>
    internal static object? Breakable(object? value) =>
        value is Enum name ? CapitalWithin.Replace(name.ToString(), "\u200B") : value;

    [GeneratedRegex("(?<=[a-z])(?=[A-Z])")]
    private static partial Regex CapitalWithin { get; }

    protected override void Created()
    {
        _labelBox = label.Object.Need<Box>();
        _besideMore = _labelBox.fill.Right;
        label.isPlain = true;
        if (more is not null)
            more.isPlain = true;
        // A button has a LockedPress before it.
        _touchable = Object.Get<Button>() ?? Object.Get<Touchable>();
        if (_touchable is Button button)
            button.Clicked += Press;
        if (_touchable is Toggle toggle)
            toggle.Changed += _ => Press();
        Field = Object.GetInChildren<TextField>(alsoInactive: true);
        if (Field is { } field)
            field.Changed += written => Typed?.Invoke(Shows!.Value, written); // As in Press.
    }

    // A cell without a line is switched off, and nobody can press it.
    void Press() => Pressed?.Invoke(Shows!.Value);

    /// <summary>Without a text its room goes to the label.</summary>
    void ShowMore(Text beside, string text)
    {
        _more = text;
        beside.Show(text);
        _labelBox.fill = _labelBox.fill with { Right = text.Length == 0 ? _labelBox.fill.Left : _besideMore };
    }
}
