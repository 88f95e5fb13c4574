/*
 * Rolls a chance whenever the hero arrives on a cell, and on success leaves a cloud there that
 * shoots by itself. Begin hooks up the arrival, Leave asks the summoner for the cloud, and
 * StarCloudBehavior then runs it until its time is over.
 */
using System.Numerics;
using Engine;

public sealed class StarCloudBuff : BlessBuff
{
    public required float cloudSeconds;

    /// <summary>The star.</summary>
    public required AttackData attackData;
    public required Template cloudPrefab;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveStarCloudEffect(player, instance, this);
}

/// <summary>A step may leave a cloud that shoots stars for a while.</summary>
public sealed class ActiveStarCloudEffect(Player player, BlessInstance instance, StarCloudBuff buff)
    : BlessingEffect(player, instance)
{
    readonly Summoner _summoner = new(player, instance);
    float _currentChance;
    int _side;

    protected override void Begin()
    {
        OnArrival(reached =>
        {
            // The cell's position is fixed at arrival, so the cloud belongs to the cell that was
            // rolled for.
            if (Rolls(_currentChance))
                FireOnStep(() => Leave(new(reached.x, reached.y)));
        });
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _currentChance = ValueOf(BlessTag.Chance);
        _side = CountOf(BlessTag.Scale);
    }

    // A duplicate appears in the same place, wherever the hero is by then.
    void Leave(Vector2 place) =>
        _summoner.Bring(
            (strength, _) =>
            {
                // The cloud wants a radius, and the division drops the remainder: a _side of 5
                // gives 2, which covers 2 + 1 + 2 = 5 cells. A _side of 4 also gives 2, and so the
                // same square.
                Pool.Get(buff.cloudPrefab, place)
                    .Need<StarCloudBehavior>()
                    .Initialize(Hero, buff.attackData, buff.cloudSeconds, _side / 2, strength);
                FlashIcon();
            }
        );
}
