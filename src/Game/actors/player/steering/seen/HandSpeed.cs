/// <summary>
/// How quick the eyes and hands of players are, in seconds of real time. Fights are quicker, so what a press means
/// depends on these. "Soak --meant" lets an ordinary hand fight, and shows what a change does to them.
/// </summary>
static class HandSpeed
{
    /// <summary>From seeing something to pressing: an ordinary hand, and the quickest.</summary>
    public const float ReactionSeconds = 0.42f,
        QuickReactionSeconds = 0.2f;

    /// <summary>How long a slow hand presses for a tap.</summary>
    public const float SlowTapSeconds = 0.42f;

    /// <summary>Two keys that go down within so short a time are one slip of the finger.</summary>
    public const float SlipSeconds = 0.05f;

    /// <summary>How long it takes to see whether the hero's step comes.</summary>
    public const float StepSeconds = 0.2f;

    /// <summary>How long the mouse takes to follow when the view moves.</summary>
    public const float ViewSeconds = 0.2f;

    /// <summary>
    /// A hand that is about to strike notices so much later that its foe has gone. One that clicks on and on at one
    /// place does so after two or three clicks too many.
    /// </summary>
    public const float StrikesOnSeconds = 0.08f,
        ClicksOnSeconds = 0.53f;
}
