using Engine;

/// <summary>
/// The line under a window of the list: how far the player came in the mode, or what opens it. A press on a closed
/// window tells that, too.
/// </summary>
public sealed class ModeState : Component
{
    public required Image sign;
    public required Text levelText;
    public Picture? best,
        closed;
    public Color bestColor = Color.Parse("#ffc63d"),
        closedColor = Color.Parse("#c9c0e0");

    bool _isOpen;

    public void Show(bool isOpen, Func<string> text)
    {
        _isOpen = isOpen;
        sign.picture = isOpen ? best : closed;
        levelText.color = isOpen ? bestColor : closedColor;
        levelText.WriteBy(text);
    }

    protected override void Created() =>
        Object
            .GetInParents<LockedPress>()
            ?.Pressed += () =>
            {
                if (!_isOpen)
                    SystemMessages.Refuse(levelText.Value);
            };
}
