using Engine;

/// <summary>
/// The sentence that says what a blessing does. In it, the words for what its sign improves have the sign's colour.
/// </summary>
public static class BlessingWords
{
    /// <summary>Without the colours of the tags that the blessing could have, but hasn't.</summary>
    public static string Of(BlessInstance bless)
    {
        if (bless.BaseData.localizedDescription is not { } text)
            return "";
        string about = Game.Of<Texts>().Of(text);
        if (bless.ActiveTags.Contains(BlessTag.Oblivion))
            return about;
        foreach (BlessTag tag in Enum.GetValues<BlessTag>())
            if (!bless.ActiveTags.Contains(tag))
                about = about.Replace(Begin(tag), "").Replace(End(tag), "");
        return about;
    }

    /// <summary>As <see cref="Of"/>, with the present values behind those words.</summary>
    public static string WithValues(BlessInstance bless)
    {
        string about = Of(bless);
        foreach (ConditionData grown in bless.Growing)
        {
            BlessTag tag = grown.possibleTag;
            if (about.Split(Begin(tag)) is [var before, var rest] && rest.Split(End(tag)) is [var words, var after])
            {
                string valued = Game.Of<Texts>()
                    .Format("blessing.with_value", words, Write(grown, bless.GetGradeForTag(tag)));
                about = before + Begin(tag) + valued + End(tag) + after;
            }
        }
        return about;
    }

    /// <summary>One value with its unit.</summary>
    public static string Write(ConditionData condition, int grade)
    {
        object value = BlessInfoPopup.FormatValuesForUI(condition)[grade];
        string number = Texts.Fill("{0}", value);
        return condition.unit switch
        {
            ConditionUnit.Seconds => Game.Of<Texts>().Format("time.seconds", value),
            ConditionUnit.Square => $"{number}×{number}",
            ConditionUnit.Percent => number + Texts.Percent,
            _ => TaggedTextGroup.IsInPercent(condition) ? number + Texts.Percent : number,
        };
    }

    static string Begin(BlessTag tag) => $"<{tag}Style>";

    static string End(BlessTag tag) => $"</{tag}Style>";
}
