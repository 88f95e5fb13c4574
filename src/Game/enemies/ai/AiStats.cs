/// <summary>How far an enemy sees, how fast it acts and how long it waits. In seconds and cells.</summary>
[Folder("enemies/rhythms")]
public sealed class AiStats : ContentRecord, IChecked
{
    /// <summary>The time from one step to the next while it patrols.</summary>
    public float patrolActionTime;

    /// <summary>How many steps it takes before it rests.</summary>
    public int moveCount;
    public float moveDelayTime;

    /// <summary>1 is only its own cell, 2 includes the cells around it.</summary>
    public int sightRange;
    public float actDelayTime;

    /// <summary>How long it waits after an attack.</summary>
    public float attackDelay;

    // For attacks during which the animation moves the enemy forward.
    public float animDrivenDashStartDelay;
    public float animDrivenDashDuration;
    public int animDrivenDashMaxTiles;

    public float backstepStartDelay;
    public float backstepDuration = 0.3f;
    public int backstepCount = 2;

    public void Check(ContentCheck check)
    {
        check.That(patrolActionTime >= 0, patrolActionTime);
        check.That(moveCount >= 0, moveCount);
        check.That(moveDelayTime >= 0, moveDelayTime);
        check.That(sightRange >= 0, sightRange);
        check.That(actDelayTime >= 0, actDelayTime);
        check.That(attackDelay >= 0, attackDelay);
        check.That(animDrivenDashStartDelay >= 0, animDrivenDashStartDelay);
        check.That(animDrivenDashDuration >= 0, animDrivenDashDuration);
        check.That(animDrivenDashMaxTiles >= 0, animDrivenDashMaxTiles);
        check.That(backstepStartDelay >= 0, backstepStartDelay);
        check.That(backstepDuration >= 0, backstepDuration);
        check.That(backstepCount >= 0, backstepCount);
    }
}
