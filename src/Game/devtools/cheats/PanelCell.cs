using Engine;

/// <summary>Shows a line of the developer panel. Its template is the kind of line.</summary>
public sealed class PanelCell : Component
{
    public required Text label;

    /// <summary>A key on the keyboard, or why it is locked.</summary>
    public Text? more;
    public Image? picture;

    /// <summary>Seen while it is the chosen one.</summary>
    public Box? chosen;

    /// <summary>Room left free above it.</summary>
    public float above;

    Touchable? _touchable;
    string? _more;

    internal event Action<PanelCell>? Pressed;
    internal event Action<PanelCell, string>? Typed;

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
        if (line is null || Object.Get<Box>() is not { } box) return;
        (box.at, box.pivot, box.size, box.fitHeight) = (new(new(0, 1), new(line.Place.X, -line.Place.Y)), new(0, 1), line.Size, false);
        if (isOther) label.Show(line.Id.Text, line.Values);
        if (more is not null && (_more != line.More)) more.Show(_more = line.More ?? "");
        if (picture is not null) picture.picture = line.Picture;
        if (chosen is not null) chosen.Object.IsOn = line.IsSet;
        if (_touchable is not null) _touchable.isPressable = !line.IsLocked;
        (_touchable as Toggle)?.Set(line.IsSet, tell: false);
        if (Field is { IsBeingWritten: false } field && field.Written != line.Written) field.Written = line.Written;
    }

    protected override void Created()
    {
        label.isPlain = true;
        if (more is not null) more.isPlain = true;
        _touchable = Object.Get<Touchable>();
        if (_touchable is Button button) button.Clicked += () => Pressed?.Invoke(this);
        if (_touchable is Toggle toggle) toggle.Changed += _ => Pressed?.Invoke(this);
        Field = Object.GetInChildren<TextField>(alsoInactive: true);
        if (Field is { } field) field.Changed += written => Typed?.Invoke(this, written);
    }
}
