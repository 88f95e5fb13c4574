using System.Numerics;
using System.Text.RegularExpressions;
using Engine;

/// <summary>Whatever is on the screen can be read, and whatever seems to be a button can be pressed.</summary>
sealed partial class ScreenRules
{
    [Rule("a text fits into its place", 2)]
    public string? Fits(Text text)
    {
        if (!IsRead(text, out Box box))
            return null;
        Vector2 needed = text.SizeIn(box.Size);
        return
            text.IsShortened && text.style is not { look.shortens: true }
            || needed.X > box.Size.X + 1
            || needed.Y - SeenParts.Air(text, box) > box.Size.Y + 2
            ? $"\"{text.Value}\" needs {needed} and has {box.Size}"
            : null;
    }

    [Rule("no line ends inside a word", 2)]
    public string? KeepsWords(Text text) => IsRead(text, out _) && text.BreaksWord ? text.Value : null;

    [Rule("a text is made of words, not of what code calls them", 1)]
    public string? Words(Text text) =>
        !text.isPlain && IsRead(text, out _) && Code().IsMatch(text.Value) ? $"\"{text.Value}\"" : null;

    [Rule("a text is in the language of the player", 4)]
    public string? Language(Text text) =>
        !text.isPlain
        && Game.Of<Texts>().Language != Texts.Korean
        && UIManager.InstanceOrNone?.CurrentOpenPopup is not SettingsLanguagePopup
        && IsRead(text, out _)
        && Korean().IsMatch(text.Value)
            ? $"\"{text.Value}\""
            : null;

    [Rule("no text lies over another", 2)]
    public string? Apart(PopupUI popup) =>
        popup == UIManager.Instance.CurrentOpenPopup
        && popup is { canvasGroup.isLocked: false }
        && popup.Object.GetInParents<Canvas>() is { } canvas
            ? SeenParts
                .FindOverlaps(
                    SeenParts
                        .Below(canvas.Object)
                        .FindAll(static one => one.Text is not { } text || IsRead(text, out _))
                )
                .FirstOrDefault()
            : null;

    [Rule("a button that can be pressed lies inside the window", 2)]
    public string? Pressed(Button button) =>
        button.CanBePressed
        && !ElementsInReach.FillsWindow(button)
        && button.Object.Get<Box>() is { Size: { X: > 0, Y: > 0 }, AreaOnCanvas: var area }
        && IsCut(area.Size, button.Object.Game.Screens.Window.Cut(area).Size)
        && button.Object.GetInParents<PopupUI>() == UIManager.Instance.CurrentOpenPopup
        // What can be moved there lies outside, to show that there is more.
        && button.Object.GetInParents<ScrollView>() is null
        && button.Object.GetInParents<KarmaChoiceUIController>() is null
            ? $"It reaches from {area.Least} to {area.Most}"
            : null;

    /// <summary>A button that sways may reach a little over the edge.</summary>
    static bool IsCut(Vector2 size, Vector2 seen) => seen.X * seen.Y < 0.9f * size.X * size.Y;

    static bool IsRead(Text text, out Box box)
    {
        box = text.Object.Get<Box>()!; // Each text has one.
        if (
            text.Value.Length == 0
            || box is not { Size: { X: > 0, Y: > 0 } }
            || text.Object.ToWorld.GetDeterminant() <= 0
        )
            return false;
        for (SceneObject? at = text.Object; at is not null; at = at.Parent)
            if (at.Get<Engine.Group>() is { IsActive: true, alpha: < 0.6f } || at.Get<Canvas>() is { isHidden: true })
                return false;
        return SeenParts.IsInside(text.Object, box.AreaOnCanvas);
    }

    [GeneratedRegex(@"\{\d|\{\w+\}|^[a-z]+(\.[a-z_0-9]+)+$|\bUI_\w+|NaN|Infinity|\uFFFD|System\.")]
    private static partial Regex Code();

    [GeneratedRegex(@"[\p{IsHangulSyllables}]")]
    private static partial Regex Korean();
}
