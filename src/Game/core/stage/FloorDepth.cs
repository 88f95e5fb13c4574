/*
 * Enemy health and attack grow linearly with the floor, the elite chance with the way from the
 * first displayed floor to the last.
 */
using Engine;

/// <summary>How much harder the enemies get from floor to floor.</summary>
public sealed class FloorDepth(StageManager stage)
{
    static FloorGrowth Floors => Game.Of<Content>().Get<FloorGrowth>("floors");

    /// <summary>
    /// 0 in the camp, which leaves both factors at 1.
    /// </summary>
    static int CombatFloor =>
        SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
            ? SaveLoadDataManager.Instance.CurrentFloorInStage
            : 0;

    public float EnemyHp => 1 + PerFloor.Health * CombatFloor;
    public float EnemyAttack => 1 + PerFloor.Attack * CombatFloor;

    public double EliteChance
    {
        get
        {
            int floors = stage.GetDisplayedTotalFloors();
            // One floor would give 0 / 0 below; with none, Math.Clamp would throw.
            if (floors <= 1)
                return Floors.leastEliteChance;
            // Floor 3 of 5 gives 2 / 4 = 0.5, halfway between both chances.
            double way = (Math.Clamp(stage.GetDisplayedCurrentFloor(), 1, floors) - 1) / (double)(floors - 1);
            return Floors.leastEliteChance + (Floors.mostEliteChance - Floors.leastEliteChance) * way;
        }
    }

    /// <summary>
    /// The content's rates count when there is no mode or it returns null.
    /// </summary>
    static (float Health, float Attack) PerFloor =>
        GameManager.Instance.Mode?.GrowthOn(Floors) ?? (Floors.hpPerFloor, Floors.attackPerFloor);
}
