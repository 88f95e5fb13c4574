using Engine;

/// <summary>
/// The sentence that says what a blessing does. In it, the words for what its sign improves have the sign's colour.
/// </summary>
public static class BlessingWords
{
    public static string Of(BlessInstance bless) => Colour(bless, Read(bless));

    /// <summary>The name of the blessing's sign, in the sign's colour; empty if it has none.</summary>
    public static string SignOf(BlessInstance bless) =>
        TagOf(bless) is { } tag && bless.BaseData.buffEffect.possibleConditions.Count > 0
            ? Begin(tag) + Game.Of<Texts>().Get(BlessInfoPopup.NameOf(tag)) + End(tag)
            : "";

    /// <summary>One value with its unit.</summary>
    public static string Write(ConditionData condition, int grade)
    {
        object value = ValueOf(condition, grade);
        string number = Texts.Fill("{0}", value);
        return condition.unit switch
        {
            ConditionUnit.Seconds => Game.Of<Texts>().Format("time.seconds", value),
            ConditionUnit.Square => $"{number}×{number}",
            ConditionUnit.Percent => number + Texts.Percent,
            _ => TaggedTextGroup.IsInPercent(condition) ? number + Texts.Percent : number,
        };
    }

    /// <summary>One value that stands beside its name, which tells the unit.</summary>
    public static string WriteNamed(ConditionData condition, int grade) =>
        Texts.Fill("{0}", ValueOf(condition, grade)) + (TaggedTextGroup.IsInPercent(condition) ? Texts.Percent : "");

    static object ValueOf(ConditionData condition, int grade) => BlessInfoPopup.FormatValuesForUI(condition)[grade];

    static BlessTag? TagOf(BlessInstance bless) =>
        bless.ActiveTags.Contains(BlessTag.Oblivion) ? BlessTag.Oblivion
        : bless.IsJoker || bless.ActiveTags.Count == 0 ? null
        : bless.ActiveTags.First();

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
