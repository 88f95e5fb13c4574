using Engine;

/// <summary>
/// Says whether the hero steps into the red, where he would be hit. Unless he would strike a foe from there, each rule
/// makes way for a hero who would be hit first where he is. How he gets out, <see cref="StepsOut"/> says.
/// </summary>
static class StepIntoRed
{
    /// <summary>
    /// Whether a hero who goes by himself may go on. He steps into no danger, unless he would be hit first where he is.
    /// To strike a foe from there he never does: nobody who aims at one wants to end in the red.
    /// </summary>
    /// <param name="isAtFoe">Whether the foe for whom he goes is beside the next cell.</param>
    public static bool IsAllowedAlone(Grid cell, Grid next, bool isAtFoe) =>
        !Red.Endangers(next) || !isAtFoe && Red.LandsFirstOn(cell, next);

    /// <summary>
    /// Whether a hero in the red escapes its blow by that step. It may lead into other red if that hits so much later
    /// that the player can lead him out of there, too.
    /// </summary>
    public static bool IsFlight(Grid cell, Grid next) =>
        Red.Endangers(cell) && !Red.LandsFirstOn(next, cell, orWithin: HandSpeed.ReactionSeconds);

    /// <summary>
    /// The player doesn't mean a step into red that has appeared too late to be seen, nor one that was to begin on
    /// another cell, where the hero seemed to be. But out of red that the player has seen any step may be a flight,
    /// unless the red on the next cell has come only since the press. And where the hero would be hit first, it is
    /// safer than to stay.
    /// </summary>
    public static bool IsMeant(Grid cell, Grid next, Glance glance) =>
        !Red.LiesOn(next)
        || Red.LandsFirstOn(cell, next)
        || glance.SawRed(cell) && glance.WasRed(next)
        || glance.SawRed(next) && glance.SawHero;
}
