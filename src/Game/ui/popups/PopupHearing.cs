/// <summary>From when on a popup hears the player, who may still press for something else when it comes.</summary>
public enum PopupHearing
{
    /// <summary>
    /// Once it lies still, if the player has just called it: by a button or by speaking to somebody. Otherwise once his
    /// hands have rested.
    /// </summary>
    Usual,

    /// <summary>
    /// Comes into a fight, where there are short pauses, too. It hears nobody before his hands have rested for a
    /// second.
    /// </summary>
    InFight,

    /// <summary>
    /// Comes into a fight, but hears everything once it lies still. It sees to it itself that a press which was meant
    /// for the fight does nothing that can't be undone, and has signs of its own for those that come too early.
    /// </summary>
    GuardsItself,
}
