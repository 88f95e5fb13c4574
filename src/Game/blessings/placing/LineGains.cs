using Engine;

/// <summary>
/// Tells the player what a new line has improved, and what he has lost with an old one; otherwise he wouldn't know why
/// his health has changed. For the hero's stats this shows the same numbers as the panel of the hero, since the
/// percentage of a blessing refers to a base value that players never see.
/// </summary>
sealed class LineGains
{
    /// <summary>
    /// How many changes are named: those of a whole line, or fewer of each kind if there are gains and losses.
    /// </summary>
    const int MostNamed = BoardSize.Large,
        MostOfBoth = 2;
    const float Seconds = 4,
        SecondsForBoth = 6;

    readonly AttributeSystem _stats;
    readonly List<Gain> _before;

    public LineGains(BlessInstance?[,] board, Player hero)
    {
        _stats = hero.AttributeSystem;
        _before =
        [
            .. from blessing in board.Cast<BlessInstance?>().OfType<BlessInstance>()
            from grown in blessing.Growing
            select new Gain(blessing, grown, blessing.GetGradeForTag(grown.possibleTag), Read(grown)),
        ];
    }

    public void Tell()
    {
        string[] gains = SayAll(static (now, before) => now > before, areAllNamed: true),
            losses = SayAll(static (now, before) => now < before, areAllNamed: false);
        bool isBoth = gains.Length > 0 && losses.Length > 0;
        int each = isBoth ? MostOfBoth : MostNamed;
        string words = string.Join('\n', Under("board.line", gains).Concat(Under("board.line_lost", losses)));
        if (words.Length > 0)
            PopupCanvasManager.Instance.messages.ShowInRoom(words, isBoth ? SecondsForBoth : Seconds);

        IEnumerable<string> Under(string title, string[] changes) =>
            changes.Length == 0 ? [] : [Game.Of<Texts>().Format(title, string.Join('\n', changes.Take(each)))];
    }

    /// <summary>What has changed in blessings whose grade has gone that way.</summary>
    /// <param name="areAllNamed">
    /// Names also those for which nothing has changed: some values grow only with every other line, and a blessing that
    /// isn't named would seem forgotten.
    /// </param>
    string[] SayAll(Func<int, int, bool> isMeant, bool areAllNamed) =>
        [
            .. _before
                .Where(one => isMeant(one.Blessing.GetGradeForTag(one.Grown.possibleTag), one.Grade))
                .Select(one => (one.Blessing, Said: Say(one, out bool isChanged), IsChanged: isChanged))
                .GroupBy(static one => one.Blessing)
                .SelectMany(told =>
                    told.Any(static one => one.IsChanged) ? told.Where(static one => one.IsChanged)
                    : areAllNamed ? told.Take(1)
                    : []
                )
                // There may be too many to name them all.
                .OrderByDescending(static one => one.IsChanged)
                .Select(static one => one.Said)
                .Distinct(),
        ];

    string Say(Gain gain, out bool isChanged)
    {
        Texts texts = Game.Of<Texts>();
        ConditionData grown = gain.Grown;
        string before = gain.Number ?? BlessingWords.WriteNamed(grown, gain.Grade),
            now = Read(grown) ?? BlessingWords.WriteNamed(grown, gain.Blessing.GetGradeForTag(grown.possibleTag)),
            whose = gain.Number is null ? $"{texts.Get(gain.Blessing.BaseData.localizedName.Name)} · " : "";
        isChanged = before != now;
        return $"{whose}{texts.Get(TaggedTextGroup.NameOf(grown))} {(isChanged ? $"{before} → {now}" : now)}";
    }

    string? Read(ConditionData grown) =>
        grown.behaviorType == EffectBehaviorType.ModifyStat ? StatusDisplayUI.Write(_stats, grown.statToModify) : null;

    /// <summary>
    /// A value of a blessing before the change, and what the hero had of it if it is one of his stats.
    /// </summary>
    sealed record Gain(BlessInstance Blessing, ConditionData Grown, int Grade, string? Number);
}
