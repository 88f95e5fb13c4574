using Engine;

/// <summary>
/// What a newcomer is told of a foe as soon as he sees the first of its kind. It holds still for a moment, or he would
/// learn from its blow what the words warn of.
/// </summary>
static class FirstMeeting
{
    const float CalmSeconds = 2.5f;

    /// <summary>Tells of its kind, if that has a text, and of the sign that its blows show.</summary>
    public static void Tell(Enemy foe)
    {
        const string Skull = "danger.skull";
        Texts texts = Game.Of<Texts>();
        string kind = $"foe.{foe.enemyType}";
        // Those that others call may look alike, and have nothing of their kind's own ways.
        if (!foe.isSummonedEnemy && texts.Find(kind) is { } about)
            Tell(foe, kind, about);
        if (foe.HasHeavyBlow)
            Tell(foe, Skull, $"<sprite=icons/skull> {texts.Get(Skull)}");
    }

    /// <summary>Tells of an elite once for each variant.</summary>
    /// <param name="badge">Says which sign in the room the words explain.</param>
    public static void TellOfElite(Enemy elite, Picture badge)
    {
        Texts texts = Game.Of<Texts>();
        // The name says which of several enemies is meant.
        string name = (elite.enemyData ?? elite.entry) is { } known ? $"{texts.Of(known.displayName)}\n" : "",
            about = $"elite.{elite.EliteVariant}";
        Tell(elite, about, $"<sprite={badge.Name}> {name}{texts.Get(about)}");
    }

    static void Tell(Enemy foe, string about, string words)
    {
        // Practice leaves nothing behind, and elsewhere enemies are only tried out.
        if (GameManager.Instance is not { CurrentState: GameManager.GameState.InRun, IsCharacterPracticeActive: false })
            return;
        if (Game.Own<FirstNotes>().TellInFight(about, words) && foe is not EnemyBoss)
            foe.aiMachine.OnDisableAiTime(CalmSeconds);
    }
}
