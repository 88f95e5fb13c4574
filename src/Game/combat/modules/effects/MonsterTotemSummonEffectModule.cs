/*
 * Execute settles the cell and the kind of enemy at once, then hands both to a routine run by
 * Summoning. That routine waits and places the enemy only if the cell is still free. A totem's
 * limited uses are counted before anything else.
 */
using System.Collections;
using Engine;

/// <summary>
/// Summons a random enemy of this stage, but none of the caster's own kind. It appears even if the caster has died
/// meanwhile.
/// </summary>
public sealed class MonsterTotemSummonEffectModule : BaseEffectModule
{
    public float spawnDelaySeconds = 0.6f;

    public override void Execute(EffectContext context)
    {
        if (context.Caster is ITotem totem && !totem.TryConsumeSummonUse())
            return;
        // If the effect's position is on no cell, the caster's own cell is taken.
        if ((GridRepository.Instance.GetGridAt(context.effectPosition) ?? context.Caster?.ThisGrid) is not { } cell)
            return;
        context.Caster?.TryPlayChargeReadySound();
        if (PickEnemy((context.Caster as Enemy)?.enemyType) is not { } enemy)
            return;
        var summoning = new Summoning(context, "MonsterTotemSummon");
        summoning.Run(Co_Summon(summoning, enemy, cell));
    }

    IEnumerator Co_Summon(Summoning summoning, EnemyData data, Grid cell)
    {
        if (spawnDelaySeconds > 0)
            yield return Wait.Seconds(spawnDelaySeconds);
        // A range of 0 asks about this very cell, after the wait, since somebody may have stepped
        // there.
        if (Summoning.FreeAround(cell, 0).Count > 0 && summoning.Place(data.prefab, cell) is Enemy enemy)
            enemy.enemyData = data;
    }

    static EnemyData? PickEnemy(EnemyType? except)
    {
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        List<EnemyData> enemies = DataManager.Instance.EnemyDB.GetSpawnableEnemies(stage);
        // Without an enemy as caster the exception is null, and nobody is removed.
        enemies.RemoveAll(enemy => enemy.enemyType == except);
        return enemies.Count == 0 ? null : Game.Of<IChance>().Pick(enemies);
    }
}
