using Engine;

/// <summary>An aura says nothing to somebody who has never met such an elite.</summary>
static class FirstMeeting
{
    /// <summary>Tells of an elite once for each kind.</summary>
    public static void Tell(Enemy elite)
    {
        Texts texts = Game.Of<Texts>();
        // The name says which of several enemies is meant.
        string name = (elite.enemyData ?? elite.entry) is { } known ? $"{texts.Of(known.displayName)}\n" : "",
            about = $"elite.{elite.EliteVariant}";
        Game.Own<FirstNotes>().TellInFight(about, name + texts.Get(about));
    }
}
