using Engine;

/// <summary>Explains poison and its like to a newcomer who suffers from it for the first time.</summary>
static class FirstSuffering
{
    /// <summary>Tells each account once.</summary>
    public static void Tell(ConditionData condition)
    {
        string about = $"{condition.tagDisplayName?.Name}.about";
        if (Game.Of<Texts>().Find(about) is not null)
            Game.Own<FirstNotes>().TellInFight(about);
    }
}
