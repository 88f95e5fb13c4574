/// <summary>The rhythm of an enemy: how far it sees, and how long it waits. In seconds and cells.</summary>
[Folder("enemies/rhythms")]
public sealed class AiStats : ContentRecord, IChecked
{
    /// <summary>From one step to the next while it wanders.</summary>
    public float patrolActionTime;

    /// <summary>Steps in a row, after which it rests.</summary>
    public int moveCount;
    public float moveDelayTime;

    /// <summary>1 is its own cell, 2 also those around it.</summary>
    public int sightRange;
    public float actDelayTime;

    /// <summary>After an attack.</summary>
    public float attackDelay;

    // For attacks whose clip carries the enemy ahead.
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
