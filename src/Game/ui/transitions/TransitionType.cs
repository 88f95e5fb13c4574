/// <summary>How the screen is hidden while the game rebuilds what lies behind.</summary>
public enum TransitionType
{
    Scroll = 0,
    Circle = 1,
    Fade = 2,
    WhiteFade = 3,
}
