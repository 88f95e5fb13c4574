namespace Engine;

/// <summary>Answers a tap. Its look is up to the pictures around it.</summary>
public class Button : Touchable
{
    /// <summary>A press of that length counts as held and swallows the click; 0 = never.</summary>
    public float holdSeconds;

    /// <summary>Until this moment in real time, presses are ignored. The look stays as it is.</summary>
    public double DeafUntil { get; set; }

    /// <summary>
    /// As <see cref="Clicked"/>, which most listen to, but <see cref="ClearClicked"/> keeps these listeners.
    /// </summary>
    public event Action? Authored;

    public event Action? Clicked,
        Held;

    /// <summary>A finger could press it: nothing lies in front, and it isn't locked.</summary>
    public bool IsInReach => CanBePressed && IsInReachAt(Box.AreaOnCanvas.Middle);

    public override float HoldSeconds => Held is null ? 0 : holdSeconds;

    public void ClearClicked() => Clicked = null;

    /// <summary>As if tapped, unless it is locked or deaf.</summary>
    public void Press()
    {
        if (!CanBePressed)
            return;
        if (!Clock.IsRealOver(DeafUntil))
        {
            Game.Screens.TellTooEarly(this);
            return;
        }
        Game.Screens.Select(this);
        Authored.Tell("screen", this);
        Clicked.Tell("screen", this);
    }

    protected override void Click(Pointer pointer) => Press();

    protected override void Hold(Pointer pointer) => Held.Tell("screen", this);
}
