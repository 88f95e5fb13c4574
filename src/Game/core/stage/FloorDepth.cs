/// <summary>How much harder the enemies get from floor to floor.</summary>
public sealed class FloorDepth(StageManager stage)
{
    const float HpPerFloor = 0.2f,
        AttackPerFloor = 0.05f,
        ClassicHpPerFloor = 0.1f,
        ClassicAttackPerFloor = 0.03f;
    const double LeastEliteChance = 0.05,
        MostEliteChance = 0.1;

    public float EnemyHp => Growth(stage.IsClassicModeActive ? ClassicHpPerFloor : HpPerFloor);

    public float EnemyAttack => Growth(stage.IsClassicModeActive ? ClassicAttackPerFloor : AttackPerFloor);

    public double EliteChance
    {
        get
        {
            int floors = stage.GetDisplayedTotalFloors();
            if (floors <= 1)
                return LeastEliteChance;
            double way = (Math.Clamp(stage.GetDisplayedCurrentFloor(), 1, floors) - 1) / (double)(floors - 1);
            return LeastEliteChance + (MostEliteChance - LeastEliteChance) * way;
        }
    }

    float Growth(float perFloor) =>
        stage.ActiveGameMode == GameModeType.TrialOfBlasphemer ? 1 : 1 + perFloor * CombatFloor;

    static int CombatFloor =>
        SaveLoadDataManager.Instance.CurrentStage is not StageType.Camp
            ? Math.Max(0, SaveLoadDataManager.Instance.Progress.currentFloorInStage)
            : 0;
}
