using Engine;

/// <summary>What new lines have made of the blessings in them, or nobody would know why his health has grown.</summary>
sealed class LineGains(BlessInstance?[,] board)
{
    const int MostNamed = 4;
    const float Seconds = 4;

    readonly List<(BlessInstance Blessing, ConditionData Grown, int Grade)> _before =
    [
        .. from blessing in board.Cast<BlessInstance?>().OfType<BlessInstance>()
        from grown in blessing.BaseData.buffEffect.possibleConditions
        // Those of a resonance stone have no values.
        where grown is { displayType: ConditionDisplayType.GradeHighlighted, valuesByGrade.Length: > 0 }
        where blessing.ActiveTags.Contains(grown.possibleTag)
        select (blessing, grown, blessing.GetGradeForTag(grown.possibleTag)),
    ];

    public void Tell()
    {
        string[] gains =
        [
            .. _before
                .Where(static one => one.Blessing.GetGradeForTag(one.Grown.possibleTag) > one.Grade)
                .Select(static one => Say(one.Blessing, one.Grown))
                .Distinct()
                .Take(MostNamed),
        ];
        if (gains.Length > 0)
            PopupCanvasManager.Instance.ShowSystemMessageType2(
                Game.Of<Texts>().Format("board.line", string.Join(", ", gains)),
                Seconds
            );
    }

    static string Say(BlessInstance blessing, ConditionData grown)
    {
        bool isStat = grown.behaviorType == EffectBehaviorType.ModifyStat;
        string name = Game.Of<Texts>()
            .Get(isStat ? $"stat.{grown.statToModify}" : blessing.BaseData.localizedName.Name);
        int grade = blessing.GetGradeForTag(grown.possibleTag);
        string plus = isStat && grown.baseValue + grown.valuesByGrade[grade] > 0 ? "+" : "",
            percent = grown.displayAsPercentage ? "%" : "";
        return string.Create(Texts.Writing, $"{name} {plus}{BlessInfoPopup.FormatValuesForUI(grown)[grade]}{percent}");
    }
}
