/// <summary>
/// What a lesson lets the player do. Only these ask for it, so a new kind of key, click or errand needn't:
/// <list type="bullet">
/// <item><see cref="Wishes"/>, before they take a press, an intent or an errand.</item>
/// <item><see cref="HeldPresses"/>, before one of them counts again, or turns.</item>
/// <item>
/// <see cref="Errands"/>, before each step: the hero waits while he may not be sent, and stops where his way isn't.
/// </item>
/// <item>
/// <see cref="ChargeAim"/>: on the hero himself he can charge any way, and so takes the one that is allowed.
/// </item>
/// </list>
/// </summary>
/// <param name="Way">The only direction; null for any, and <see cref="Direction.Common"/> for none.</param>
/// <param name="Action">The only kind of action; null for any.</param>
readonly record struct Allowed(Direction? Way, PlayerController.ActionType? Action)
{
    /// <summary>Whether the hero may be sent somewhere.</summary>
    public bool PermitsErrands => Way != Direction.Common && Permits(PlayerController.ActionType.Tap);

    /// <param name="way"><see cref="Direction.Common"/> for a press on the hero himself.</param>
    public bool Permits(Direction way) => Way is null || Way == way && Way != Direction.Common;

    public bool Permits(PlayerController.ActionType action) => Action is null || Action == action;

    public bool Permits(BufferedIntent intent) => Permits(intent.Type) && Permits(intent.Dir);
}
