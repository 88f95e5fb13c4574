using Engine;

/// <summary>What others may know of the errand. Only <see cref="Wishes"/> let the hero set out, or stop.</summary>
interface IErrands
{
    /// <summary>The way on which he is; null for none. Each press that counts ends it.</summary>
    Errand? Current { get; }

    /// <summary>Where the last way was to lead; null if that was a single step.</summary>
    Grid? LastGoal { get; }

    Barrier Barrier { get; }

    /// <summary>Whether he is on a way on which the player has sent him after that press had begun.</summary>
    bool AreNewerThan(Press press);
}

/// <summary>Leads the hero where the player has sent him.</summary>
sealed class Errands(PlayerController steering) : IErrands
{
    public Errand? Current { get; private set; }

    public Grid? LastGoal { get; private set; }

    public Barrier Barrier { get; } = new();

    Player Hero => steering.Hero;

    /// <summary>
    /// Call it in each step. Out of the red the hero steps first. A lesson can hold him for a while: then he goes on
    /// afterwards.
    /// </summary>
    public void GoOn()
    {
        if (steering.Intents.LeadsOutOfRed || !steering.Allowed.PermitsErrands)
            return;
        Errand? errand = Current,
            next = errand?.GoOn();
        if (errand is not null && next is null)
            steering.Told?.Invoke($"{errand.GetType().Name} is over");
        // A lesson that hears of his step may have sent him elsewhere.
        if (Current == errand)
            Current = next;
    }

    public void End() => Current = null;

    public bool AreNewerThan(Press press) => Current?.Glance.PressedAt > press.Glance.PressedAt;

    /// <summary>
    /// Whether a lesson lets him set out on that errand, or stop for none. If it allows a single way, that has to lead
    /// nearer to the goal.
    /// </summary>
    public bool MayBegin(Errand? errand) =>
        steering.Allowed.PermitsErrands
        && (
            errand is null
            || Hero.ThisGrid is not { } cell
            || errand.Goal == cell
            || steering.Allowed.Way is not { } way
            || Character.Ahead(cell, way)?.StepsTo(errand.Goal) < cell.StepsTo(errand.Goal)
        );

    /// <summary>Call it once all else that he was to do has ended.</summary>
    public void Begin(Errand errand)
    {
        Barrier.ForgetUnlessOn(errand);
        if (errand.IsOnlyStep)
        {
            LastGoal = null;
            steering.Wishes.TryTap(errand.Goal, errand.Glance);
        }
        else
            (Current, LastGoal) = (errand, errand.Goal);
    }
}
