/// <summary>
/// What a lesson lets the player do. <see cref="Wishes"/> ask it for each press and decision, and <see cref="Errands"/>
/// for a hero who goes by himself: he waits while it allows no way at all, and stops where it forbids his next step.
/// </summary>
/// <param name="Way">The only direction; null for any, and <see cref="Direction.Common"/> for none.</param>
/// <param name="Action">The only kind of action; null for any.</param>
readonly record struct Allowed(Direction? Way, PlayerController.ActionType? Action)
{
    public bool PermitsNoWay => Way == Direction.Common;

    public bool Permits(Direction way) => Way is null || Way == way;

    public bool Permits(PlayerController.ActionType action) => Action is null || Action == action;

    public bool Permits(BufferedIntent intent) => Permits(intent.Type) && Permits(intent.Dir);
}
