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

    /// <summary>One value with its unit.</summary>
    public static string Write(ConditionData condition, int grade)
    {
        object value = BlessInfoPopup.FormatValuesForUI(condition)[grade];
        string number = Texts.Fill("{0}", value);
        return condition.unit switch
        {
            ConditionUnit.Seconds => Game.Of<Texts>().Format("time.seconds", value),
            ConditionUnit.Interval => Game.Of<Texts>().Format("time.every", value),
            ConditionUnit.ForOnePercent => $"{number} = 1{Texts.Percent}",
            ConditionUnit.Square => $"{number}×{number}",
            ConditionUnit.Percent => number + Texts.Percent,
            _ => TaggedTextGroup.IsInPercent(condition) ? number + Texts.Percent : number,
        };
    }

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
