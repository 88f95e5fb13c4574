using Engine;

/// <summary>Nobody new knows what poison does to him but hurt.</summary>
static class FirstSuffering
{
    /// <summary>Once to each account.</summary>
    public static void Tell(ConditionData condition)
    {
        string about = $"{condition.tagDisplayName?.Name}.about";
        if (Game.Of<Texts>().Find(about) is { } words)
            Game.Own<FirstNotes>().TellInFight(about, words);
    }
}
