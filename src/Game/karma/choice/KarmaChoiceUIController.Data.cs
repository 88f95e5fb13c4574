using Engine;

/// <summary>
/// The given names of one offered card and of its face lie inside the row, and each has a file of its own.
/// </summary>
public sealed partial class KarmaChoiceUIController
{
    /// <summary>One card as screens show it and hand it back. A copy of its own for everybody.</summary>
    public struct KarmaChoiceData
    {
        /// <summary>By which the offer knows it again.</summary>
        public string? id;
        public int grade;
        public string? title;
        public bool isSkipChoice;

        public string? positiveEffectId;
        public string? positiveDescription;

        /// <summary>No screen shows it: cards are lit by their grade.</summary>
        public Color positiveColor;

        public string? negativeEffectId;

        /// <summary>0 never ends.</summary>
        public int negativeDurationFloors;
        public int negativeElapsedFloors;
        public string? negativeDescription;

        /// <inheritdoc cref="positiveColor"/>
        public Color negativeColor;

        public int rewardBlessItemId;
        public List<string>? rewardBlessTags;

        public readonly int NegativeRemainingFloors =>
            negativeDurationFloors < 1
                ? 0
                : negativeDurationFloors - Math.Clamp(negativeElapsedFloors, 0, negativeDurationFloors);
    }
}
