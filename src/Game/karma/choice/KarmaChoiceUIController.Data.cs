using Engine;

/// <summary>
/// The data of an offered card is declared inside the row of cards, because others who build on this game know it by
/// that name.
/// </summary>
public sealed partial class KarmaChoiceUIController
{
    /// <summary>One card as screens show it and hand it back.</summary>
    public struct KarmaChoiceData
    {
        /// <summary>Identifies the card within its offer.</summary>
        public string? id;
        public int grade;

        /// <summary>Shown on the skip card only.</summary>
        public string? title;
        public bool isSkipChoice;

        public string? positiveEffectId;
        public string? positiveDescription;

        /// <summary>No screen shows it: cards are lit by their grade.</summary>
        public Color positiveColor;

        public string? negativeEffectId;

        /// <summary>0 for a curse that lasts for the whole run.</summary>
        public int negativeDurationFloors;
        public string? negativeDescription;

        /// <inheritdoc cref="positiveColor"/>
        public Color negativeColor;

        public int rewardBlessItemId;
        public List<string>? rewardBlessTags;
    }
}
