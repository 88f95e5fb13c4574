/// <summary>Knows whether the game is just showing how a boss comes or dies.</summary>
public sealed class BossCinematics(GameManager game)
{
    public bool IsComing { get; set; }
    public bool IsDying { get; set; }

    public void Forget()
    {
        IsComing = false;
        IsDying = false;
    }

    /// <summary>
    /// Called before the hero leaves a run that was given up. Ends at once what the bosses of the room still show.
    /// </summary>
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
