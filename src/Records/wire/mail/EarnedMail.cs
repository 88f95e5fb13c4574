/// <summary>What game and server call the letters that the game may ask for.</summary>
public static class EarnedMail
{
    public const string ForLessons = "tutorial_clear_bundle",
        ForKeys = "event_key_refund";

    /// <summary>The letter itself. There is only one for each player.</summary>
    public const string LessonsLetter = "pm_tutorial_clear_bundle_v2";
}
