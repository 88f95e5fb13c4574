using Engine;

/// <summary>
/// Tells the player what a new line has improved; otherwise he wouldn't know why his health has grown. For the hero's
/// stats this shows the same numbers as the panel of the hero, since the percentage of a blessing refers to a base
/// value that players never see.
/// </summary>
sealed class LineGains
{
    const int MostNamed = 3;
    const float Seconds = 4;

    readonly AttributeSystem _stats;
    readonly List<Gain> _before;

    public LineGains(BlessInstance?[,] board, Player hero)
    {
        _stats = hero.AttributeSystem;
        _before =
        [
            .. from blessing in board.Cast<BlessInstance?>().OfType<BlessInstance>()
            from grown in blessing.BaseData.buffEffect.possibleConditions
            // Resonance stones have conditions without values.
            where grown is { displayType: ConditionDisplayType.GradeHighlighted, valuesByGrade.Length: > 0 }
            where blessing.ActiveTags.Contains(grown.possibleTag)
            select new Gain(blessing, grown, blessing.GetGradeForTag(grown.possibleTag), Read(grown)),
        ];
    }

    public void Tell()
    {
        string[] gains =
        [
            .. _before
                .Where(static one => one.Blessing.GetGradeForTag(one.Grown.possibleTag) > one.Grade)
                .Select(Say)
                .OfType<string>()
                .Distinct()
                .Take(MostNamed),
        ];
        if (gains.Length > 0)
            PopupCanvasManager.Instance.messages.ShowInRoom(
                Game.Of<Texts>().Format("board.line", string.Join('\n', gains)),
                Seconds
            );
    }

    /// <summary>Null for a value that stays the same at the next grade.</summary>
    string? Say(Gain gain)
    {
        Texts texts = Game.Of<Texts>();
        ConditionData grown = gain.Grown;
        string before = gain.Number ?? ValueAt(gain.Grade),
            now = Read(grown) ?? ValueAt(gain.Blessing.GetGradeForTag(grown.possibleTag)),
            whose = gain.Number is null ? $"{texts.Get(gain.Blessing.BaseData.localizedName.Name)} · " : "";
        return before == now ? null : $"{whose}{texts.Get(TaggedTextGroup.NameOf(grown))} {before} → {now}";

        string ValueAt(int grade) =>
            string.Create(
                Texts.Writing,
                $"{BlessInfoPopup.FormatValuesForUI(grown)[grade]}{(TaggedTextGroup.IsInPercent(grown) ? "%" : "")}"
            );
    }

    string? Read(ConditionData grown) =>
        grown.behaviorType == EffectBehaviorType.ModifyStat ? StatusDisplayUI.Write(_stats, grown.statToModify) : null;

    /// <summary>
    /// A value of a blessing before the change, and what the hero had of it if it is one of his stats.
    /// </summary>
    sealed record Gain(BlessInstance Blessing, ConditionData Grown, int Grade, string? Number);
}
