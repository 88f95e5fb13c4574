using Engine;

/// <summary>The skip card: the player takes none. It is the last card on each page of an offer.</summary>
public partial class KarmaManager
{
    public const string KarmaSkipChoiceId = "karma_client_skip",
        KarmaSkipChoiceTitleKey = "UI_Skip_Name",
        KarmaSkipChoiceInfoKey = "Karma_Choice_NoCards";

    public static KarmaChoiceUIController.KarmaChoiceData CreateSkipKarmaChoice() =>
        new()
        {
            id = KarmaSkipChoiceId,
            grade = 1,
            title = ResolveSkipChoiceTitle(),
            isSkipChoice = true,
            positiveEffectId = "",
            positiveDescription = ResolveSkipChoiceInfo(),
            positiveColor = new(0.75f, 0.75f, 0.75f),
            negativeEffectId = "",
        };

    public static bool IsSkipKarmaChoice(in KarmaChoiceUIController.KarmaChoiceData data) =>
        data.isSkipChoice || data.id == KarmaSkipChoiceId;

    /// <summary>The given cards, with exactly one skip card at their end.</summary>
    public static List<KarmaChoiceUIController.KarmaChoiceData> BuildKarmaChoicesWithSkip(
        IEnumerable<KarmaChoiceUIController.KarmaChoiceData> source
    ) => [.. source.Where(card => !IsSkipKarmaChoice(card)), CreateSkipKarmaChoice()];

    public static string ResolveSkipChoiceTitle() => Game.Of<Texts>().Get(KarmaSkipChoiceTitleKey);

    public static string ResolveSkipChoiceInfo() => Game.Of<Texts>().Get(KarmaSkipChoiceInfoKey);
}
