using Engine;

/// <summary>One line under a window: how far the player came there, or what opens it.</summary>
public sealed class ModeState : Component
{
    public required Image sign;
    public required Text levelText;
    public Picture? best,
        closed;
    public Color bestColor = Color.Parse("#ffc63d"),
        closedColor = Color.Parse("#c9c0e0");

    public void Show(bool isOpen, Func<string> text)
    {
        sign.picture = isOpen ? best : closed;
        levelText.color = isOpen ? bestColor : closedColor;
        levelText.WriteBy(text);
    }
}
