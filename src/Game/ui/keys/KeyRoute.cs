using Engine;

/// <summary>
/// On a part of a screen to which the nearest way isn't the right one for the frame of <see cref="KeyCursor"/>, since
/// one press too many would cost the player something there.
/// </summary>
public sealed class KeyRoute : Component
{
    /// <summary>
    /// Only Tab leads here. For a button that may appear in the middle of a fight: a player who is still walking must
    /// not press it.
    /// </summary>
    public bool onlyByTab;

    /// <summary>Arrows from elsewhere reach this element first, so that the player sees where he is.</summary>
    public Button? first;
}
