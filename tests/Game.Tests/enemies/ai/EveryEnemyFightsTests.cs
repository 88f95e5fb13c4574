/*
 * Runs through the enemy records of the content and tries each kind in a real game: whether it
 * warns before it strikes, can be killed, can be heard and has a record of its own. One hero and
 * one ground serve all kinds in turn, so each round has to restore the hero and put away the enemy
 * before the next.
 */
using Audio.SFX;
using Xunit;

/// <summary>Every enemy of the catalog, so a new one is tried too.</summary>
public sealed class EveryEnemyFightsTests
{
    [Fact]
    public void Every_enemy_warns_strikes_and_falls()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 4, 4);
        // An enemy that bursts strikes only once, so the hero must not block the blow.
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        foreach (EnemyData kind in ground.Content.All<EnemyData>())
        {
            // Wounds and conditions from the last kind would spoil the comparison of health below.
            hero.ConditionHandler.ReleaseAllConditions();
            hero.HealthSystem.RestoreFullHealth();
            hero.TeleportToGrid(ground[4, 4]);
            Enemy enemy = ground.Put<Enemy>(kind.prefab.Name, 4, 6);
            int health = hero.CurrentHp;
            bool hasWarned = false;
            // Sleepers wake when somebody comes near. Who bursts in death must not have walked away before.
            if (enemy.deathAttackData is null)
                ground.Run(0.1f);
            hero.TeleportToGrid(ground[4, 5]);
            // This kind strikes by dying, so it is killed at once beside the hero.
            if (enemy.deathAttackData is not null)
                enemy.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
            // Ends with the first wound or after 40 s of game time, which a kind that never
            // strikes uses up in full.
            for (
                double end = ground.Game.Clock.Time + 40;
                hero.CurrentHp == health && ground.Game.Clock.Time < end;
                ground.Game.Step()
            )
                hasWarned = hasWarned || ground.Game.Scenes.Find<DangerArea>() is not null;
            // Spines only stand in the way.
            bool fights = enemy is not EnemyMagraSpine;
            // The comparison with < binds first, so this reads: warned as expected, and hit as
            // expected. A spine fails if it does either.
            Assert.True(
                hasWarned == fights && hero.CurrentHp < health == fights,
                $"{kind} warned: {hasWarned}, hit: {hero.CurrentHp < health}"
            );
            // Those that burst may be dead already.
            if (!enemy.IsDie)
                enemy.HealthSystem.ForceKill();
            ground.StepUntil(() => !enemy.Object.IsActive, maxSeconds: 5);
            ground.PutAwayEnemies();
        }
    }

    [Fact]
    public void Who_throws_appears_or_calls_others_is_heard()
    {
        using var ground = GameDriver.Start("ground");
        foreach (EnemyData kind in ground.Content.All<EnemyData>())
        {
            Enemy enemy = ground.Put<Enemy>(kind.prefab.Name, 4, 4);
            CharacterAudio voice = enemy.Object.Need<CharacterAudio>();
            bool throws = enemy.attacks.Any(static attack => attack.behaviorModule is ParabolicBehaviorModule);
            // Each line reads "if it does this, it has a sound for it". The sound is asked for
            // only when the kind needs one, and false means that there is none.
            Assert.True(!throws || voice.PlayProjectileLandSound(), $"What {kind} throws lands without a sound.");
            Assert.True(!enemy.teleportsAloud || voice.PlayDropSound(), $"{kind} appears without a sound.");
            Assert.True(enemy is not ITotem || voice.PlayChargeReadySound(), $"{kind} calls without a sound.");
            ground.PutAwayEnemies();
        }
    }

    /// <summary>A second one would never be used.</summary>
    [Fact]
    public void Each_kind_of_enemy_has_one_record() =>
        Assert.Equal(
            Enum.GetValues<EnemyType>().Where(static kind => kind != EnemyType.Total),
            GameDriver.SharedContent.All<EnemyData>().Select(enemy => enemy.enemyType).Order()
        );
}
