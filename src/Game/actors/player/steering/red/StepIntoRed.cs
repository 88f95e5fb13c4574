using Engine;

/// <summary>
/// Says whether the hero steps into the red, where he would be hit. Each rule makes way for a hero who would be hit
/// first where he is. How he gets out, <see cref="StepsOut"/> says.
/// </summary>
static class StepIntoRed
{
    /// <summary>
    /// What becomes of an intent that would lead the hero to that cell now; null if he may go. The first of these that
    /// is true says which:
    /// <list type="number">
    /// <item>The red there has just gone, but its blow still hits for a moment: he waits.</item>
    /// <item>No red lies there, or the player means to step into it: he may go.</item>
    /// <item>Else he refuses, and the player sees it.</item>
    /// </list>
    /// </summary>
    public static IntentResult? Prevent(PlayerController steering, BufferedIntent step, Grid next)
    {
        if (steering.Hero.ThisGrid is not { } cell)
            return IntentResult.Ends;
        // Where he is, he isn't hit yet.
        if (Red.IsHitting(next) && !Red.LandsFirstOn(cell, next))
            return IntentResult.Waits;
        if (IsMeant(cell, next, step.Glance))
        {
            Game.Own<Sight>().ExpectStep();
            return null;
        }
        Game.Own<Sight>().ExpectRefusedStep(step);
        steering.Errands.End();
        steering.Hero.Direction = step.Dir;
        steering.Hero.Refuse(step.Dir);
        return IntentResult.Ends;
    }

    /// <summary>
    /// Whether a hero who goes by himself may go on. He steps into no danger, unless he would be hit first where he is.
    /// </summary>
    public static bool IsAllowedAlone(Grid cell, Grid next) => !Red.Endangers(next) || Red.LandsFirstOn(cell, next);

    /// <summary>
    /// The player doesn't mean a step into red that has appeared too late for him to see, or if he believed the hero to
    /// be on another cell and meant the step from there. Out of red that he has seen any step may be a flight, and
    /// where the hero would be hit first, it is safer than to stay.
    /// </summary>
    static bool IsMeant(Grid cell, Grid next, Glance glance) =>
        !Red.LiesOn(next)
        || Red.LandsFirstOn(cell, next)
        || glance.SawRed(cell)
        || glance.SawRed(next) && glance.SawHero;
}
