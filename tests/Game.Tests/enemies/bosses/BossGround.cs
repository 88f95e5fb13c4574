/// <summary>An empty room for one boss, and for what he brings with him.</summary>
public abstract class BossGround : IDisposable
{
    protected BossGround() => Room = Driver.EnterRoom();

    protected GameDriver Driver { get; } = GameDriver.Start("ground");
    protected RoomController Room { get; }

    public void Dispose()
    {
        Driver.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Uses the attack until it hits the hero. Returns for how long his cell was red before.</summary>
    public static double SecondsOfRed(GameDriver driver, Player hero, Enemy boss, AttackData attack)
    {
        double? red = null;
        int before = hero.CurrentHp;
        driver.StepUntil(
            () => hero.CurrentHp < before,
            maxSeconds: 30,
            () =>
            {
                if (boss.AttackSystem.GetAttackInstance(attack) is { } known)
                    known.LastAttackTime = -100;
                boss.PerformAttackAction(attack);
                driver.Step();
                if (hero.ThisGrid is not { } cell || !Red.LiesOn(cell))
                    red = null;
                else
                    red ??= driver.Game.Clock.Time;
            }
        );
        return driver.Game.Clock.Time - red ?? 0;
    }

    /// <summary>An enemy that has to fall before the room is clear.</summary>
    protected T Put<T>(string kind, int x, int y)
        where T : Enemy
    {
        T enemy = Driver.Put<T>(kind, x, y);
        Room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy;
    }
}
