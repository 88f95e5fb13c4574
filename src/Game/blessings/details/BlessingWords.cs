using Engine;

/// <summary>
/// The sentence that says what a blessing does. In it, the words for what its sign improves have the sign's colour.
/// </summary>
public static class BlessingWords
{
    public static string Of(BlessInstance bless) => Colour(bless, Read(bless));

    /// <summary>As <see cref="Of"/>, with each value behind the words for it.</summary>
    public static string WithValues(BlessInstance bless)
    {
        string about = Read(bless);
        foreach (ConditionData told in bless.BaseData.buffEffect.Told)
        {
            BlessTag tag = told.possibleTag;
            if (about.Split(Begin(tag)) is [var before, var rest] && rest.Split(End(tag)) is [var words, var after])
            {
                string valued = Game.Of<Texts>()
                    .Format("blessing.with_value", words, Write(told, bless.GetGradeForTag(tag)));
                about = before + Begin(tag) + valued + End(tag) + after;
            }
        }
        return Colour(bless, about);
    }

    /// <summary>One value with its unit, as it stands in the sentence.</summary>
    public static string Write(ConditionData condition, int grade) =>
        condition.unit switch
        {
            ConditionUnit.Interval => Game.Of<Texts>().Format("time.every", ValueOf(condition, grade)),
            ConditionUnit.ForOnePercent => $"{WriteAlone(condition, grade)} = 1{Texts.Percent}",
            _ => WriteAlone(condition, grade),
        };

    /// <summary>One value with its unit, as it stands beside the next one.</summary>
    public static string WriteAlone(ConditionData condition, int grade)
    {
        object value = ValueOf(condition, grade);
        string number = Texts.Fill("{0}", value);
        return condition.unit switch
        {
            ConditionUnit.Seconds or ConditionUnit.Interval => Game.Of<Texts>().Format("time.seconds", value),
            ConditionUnit.Square => $"{number}×{number}",
            ConditionUnit.Percent => number + Texts.Percent,
            _ => TaggedTextGroup.IsInPercent(condition) ? number + Texts.Percent : number,
        };
    }

    static object ValueOf(ConditionData condition, int grade) => BlessInfoPopup.FormatValuesForUI(condition)[grade];

    static string Read(BlessInstance bless) =>
        bless.BaseData.localizedDescription is { } text ? Game.Of<Texts>().Of(text) : "";

    /// <summary>Removes the colours of the tags that the blessing could have, but hasn't.</summary>
    static string Colour(BlessInstance bless, string about)
    {
        if (bless.ActiveTags.Contains(BlessTag.Oblivion))
            return about;
        foreach (BlessTag tag in Enum.GetValues<BlessTag>())
            if (!bless.ActiveTags.Contains(tag))
                about = about.Replace(Begin(tag), "").Replace(End(tag), "");
        return about;
    }

    static string Begin(BlessTag tag) => $"<{tag}Style>";

    static string End(BlessTag tag) => $"</{tag}Style>";
}
