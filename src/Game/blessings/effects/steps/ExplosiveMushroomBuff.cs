/*
 * Plants an exploding summon when a step wins a roll against the blessing's chance. OnStep gets
 * the roll as its condition and Plant as its action; Plant picks the attack for the present grade,
 * and the summoner calls back with the strength of each mushroom.
 */
using System.Numerics;

public sealed class ExplosiveMushroomBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveExplosiveMushroomEffect(player, instance, attacksByGrade);
}

/// <summary>A step may leave a mushroom that explodes a little later.</summary>
public sealed class ActiveExplosiveMushroomEffect(Player player, BlessInstance instance, AttacksByGrade attacksByGrade)
    : BlessingEffect(player, instance)
{
    static readonly Vector3 _duplicateSpawnOffset = new(0.2f, -0.1f, 0);

    readonly Summoner _summoner = new(player, instance);
    float _currentChance;

    protected override void Begin() => OnStep(() => Rolls(_currentChance), Plant);

    protected override void RecalculateStats() => _currentChance = ValueOf(BlessTag.Chance);

    void Plant()
    {
        AttackData mushroom = attacksByGrade.For(Instance);
        // Worked out once, so a mushroom and its duplicate share this power and can differ only in
        // strength and place.
        float power = PowerPercentFor(mushroom);
        Vector3 beside = new Vector3(CellPlace, 0) + _duplicateSpawnOffset;
        _summoner.BringAtOnce(
            (strength, isDuplicate) =>
            {
                // A duplicate starts and ends at the shifted point, so it doesn't lie exactly over
                // the first.
                if (isDuplicate)
                    _summoner.Send(mushroom, strength, beside, beside, power: power);
                else
                    _summoner.Use(mushroom, strength, power: power);
            }
        );
        FlashIcon();
    }
}
