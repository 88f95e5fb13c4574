/// <summary>While a boss comes or dies, he has the stage for himself.</summary>
public sealed class BossCinematics(GameManager game)
{
    public bool IsComing { get; set; }
    public bool IsDying { get; set; }

    public void Forget()
    {
        IsComing = false;
        IsDying = false;
    }

    /// <summary>Before a run that was given up is left: what the bosses of the room still show ends at once.</summary>
    public void Abort()
    {
        foreach (Enemy enemy in game.CurrentRoom?.SpawnedEnemies.ToArray() ?? [])
            if (enemy is EnemyBoss { IsAlive: true } boss)
                boss.AbortCinematicFromForfeit();
        Forget();
        if (FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        hud.FadeRootOnlyTo(1, 0);
        hud.SetBossHpVisible(false);
    }
}
