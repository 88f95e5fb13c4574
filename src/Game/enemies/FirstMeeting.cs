using Engine;

/// <summary>
/// Explains an enemy to a new player when he meets the first one of its kind. The enemy stands still for a moment, so
/// that it can't attack while he reads.
/// </summary>
static class FirstMeeting
{
    const float CalmSeconds = 2.5f;

    /// <summary>
    /// Shows the text about this kind, if there is one, and explains the skull if it has heavy attacks, also in the
    /// lessons. Of the first foe that throws poison it says so, unless its own text does, or the player would learn it
    /// only when he is hit.
    /// </summary>
    public static void Tell(Enemy foe)
    {
        const string Skull = "danger.skull",
            Poison = "danger.poison";
        Texts texts = Game.Of<Texts>();
        string kind = $"foe.{foe.enemyType}";
        // Others may look like their kind without having its abilities, as what a golem falls into.
        if (foe is { isSummonedEnemy: false, entry: not null } && texts.Find(kind) is not null)
            Tell(foe, kind, () => texts.Get(kind), isNamed: true);
        else if (foe is { ThrowsPoison: true, KnownAs.displayName: var name })
            Tell(foe, Poison, () => texts.Format(Poison, texts.Of(name)), isNamed: true);
        if (foe.HasHeavyBlow)
            Tell(foe, Skull, () => $"<sprite=icons/skull> {texts.Get(Skull)}", alsoInLessons: true);
    }

    /// <summary>Explains each variant of elites once.</summary>
    /// <param name="badge">The badge over the elite, repeated in the text.</param>
    public static void TellOfElite(Enemy elite, Picture badge)
    {
        Texts texts = Game.Of<Texts>();
        string about = $"elite.{elite.EliteVariant}";
        EnemyData? known = elite.KnownAs;
        Tell(elite, about, Write);

        string Write()
        {
            // The name tells which of several enemies is meant.
            string name = known is null ? "" : $"{texts.Of(known.displayName)} · ";
            return $"<sprite={badge.Name}> {name}{texts.Get(about)}";
        }
    }

    /// <param name="isNamed">
    /// Whether only its name tells which foe is meant. A new player doesn't know that, so the foe bears it meanwhile.
    /// </param>
    static void Tell(Enemy foe, string about, Func<string> write, bool isNamed = false, bool alsoInLessons = false)
    {
        // Practice must not use up the explanation, and elsewhere enemies are only tried out.
        if (
            GameManager.Instance is not { CurrentState: var state, IsCharacterPracticeActive: false }
            || state != GameManager.GameState.InRun && !(alsoInLessons && state == GameManager.GameState.Tutorial)
        )
            return;
        if (
            Game.Own<FirstNotes>().TellInFight(about, write, isNamed ? foe : null, alsoInLessons)
            && foe is not EnemyBoss
        )
            foe.aiMachine.OnDisableAiTime(CalmSeconds);
    }
}
