/*
 * Kills a boss at four moments of its fight, alone or together with the hero in either order, and
 * checks that the room counts as cleared and unlocked one step later. It drives the whole game
 * through key presses instead of placing figures on a bare board. One game serves all three orders
 * of death, so each round begins with a key press, skips the opening scene and ends by reviving
 * the hero and closing popups.
 */
using Engine;
using Xunit;

/// <summary>The shark leaps out of reach, teleports and sleeps. It can die in the middle of each.</summary>
public sealed class SharkDeathTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("bosses");
    /// <summary>
    /// Field initialisers run from top to bottom, so the driver has started the game before its
    /// instance is read here.
    /// </summary>
    readonly GameManager _game = GameManager.Instance;

    public enum Moment
    {
        Strikes,
        Leaps,
        GoesToBed,
        Sleeps,
    }

    /// <summary>
    /// Looked up afresh on each use, because the current room changes. It throws if the room holds
    /// no such shark.
    /// </summary>
    EnemyShadowShark Shark => _game.CurrentRoom.SpawnedEnemies.OfType<EnemyShadowShark>().First();
    Player Hero => _game.ActivePlayer;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(Moment.Strikes)]
    [InlineData(Moment.Leaps)]
    [InlineData(Moment.GoesToBed)]
    [InlineData(Moment.Sleeps)]
    public void Its_hall_opens_whatever_it_does_when_it_dies_and_whoever_falls_with_it(Moment moment)
    {
        _driver.StepUntil(() => _game.CurrentRoom is not null, maxSeconds: 1);
        while (_driver.Find<RoomGallery>().stage != StageType.Harbor)
            _driver.Press(Key.Right);
        foreach (string falling in (ReadOnlySpan<string>)["shark", "hero shark", "shark hero"])
        {
            _driver.Press(Key.N);
            _driver.Run(0.1f);
            EnemyShadowShark shark = Shark;
            shark.AbortCinematicFromForfeit();
            _driver.StepUntil(() => !_game.InGamePlayPauseCheck(), maxSeconds: 12);
            // Keeps the hero alive while the moment is awaited. It must be lifted again before the
            // kills below.
            Hero.HealthSystem.SetCheatImmortal(true);
            _driver.Press(Key.W);
            Reach(moment, shark);
            Hero.HealthSystem.SetCheatImmortal(false);
            Hero.ResurrectionAvailable = true;
            Assert.False(_game.CurrentRoom.IsCleared);
            // No step runs between two deaths, so "hero shark" and "shark hero" differ only in the
            // order of the calls.
            foreach (string one in falling.Split(' '))
                (one == "hero" ? Hero.HealthSystem : shark.HealthSystem).ForceKill();
            _driver.Step();
            Assert.True(_game.CurrentRoom is { IsCleared: true, IsLocked: false }, $"{moment}: {falling}");
            // After the round "shark" the hero still lives and this is skipped.
            if (Hero.CurrentHp < 1)
                Hero.Resurrect(1_000, 1);
            UIManager.Instance.CloseAllPopups();
        }
    }

    /// <summary>
    /// Going to bed ends as soon as the attack is accepted, while sleeping goes on from there until
    /// the dream is switched on.
    /// </summary>
    void Reach(Moment moment, EnemyShadowShark shark)
    {
        if (moment is Moment.GoesToBed or Moment.Sleeps)
            _driver.StepUntil(() => shark.PerformAttackAction(shark.skill2Attack), maxSeconds: 60);
        if (moment == Moment.Sleeps)
            _driver.StepUntil(() => shark.dream.IsOn, maxSeconds: 5);
        if (moment == Moment.Leaps)
            _driver.StepUntil(() => shark.IsVanished, maxSeconds: 30);
        // Asks for a visible shark as well, so that an attack during which it has vanished does
        // not count as a strike.
        if (moment == Moment.Strikes)
            _driver.StepUntil(
                () => shark is { CurrentState: CharacterState.Attacking, IsVanished: false },
                maxSeconds: 60
            );
    }
}
