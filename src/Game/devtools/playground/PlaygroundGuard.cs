/*
 * A routine checks ten times a second whether a living hero stands beside this enemy. If so, it
 * turns to him, marks the cell in front, waits for the warning to pass and strikes.
 */
using System.Collections;
using Engine;

/// <summary>Warns and strikes when the hero stands next to it, to feel how being hit is.</summary>
public sealed class PlaygroundGuard : Component
{
    const float WarningSeconds = 0.5f, RestSeconds = 1.2f;

    public required AttackData attack;
    public required Template warning;

    protected override void Started() => Run(Co_Guard());

    IEnumerator Co_Guard()
    {
        while (Object.Get<Enemy>() is { IsDie: false } guard)
        {
            yield return Wait.Seconds(0.1f);
            if (GameManager.Instance is not { ActivePlayer: { IsDie: false } hero } game || game.InGamePlayPauseCheck() || !guard.IsActionEnable() || !IsBeside(guard, hero)) continue;
            guard.LookAtCharacter(hero);
            if (GridRepository.Instance?.GetGridInDirection(guard.ThisGrid, guard.Direction) is { } threatened) Pool.Get(warning, Character.PlaceOf(threatened));
            guard.ChangeOutLineColorForEnemy(new Color(0, 0, 0), Color.Parse("#ff3b52"), WarningSeconds, restore: true);
            yield return Wait.Seconds(WarningSeconds);
            // The hero's place isn't checked again, so he can step away during the warning.
            // Without a strike there is no rest, and the watch goes on at once.
            if (!game.InGamePlayPauseCheck() && guard.PerformAttackAction(attack)) yield return Wait.Seconds(RestSeconds);
        }
    }

    /// <summary>
    /// True for the four direct neighbours only: a diagonal cell has distance 2, the same cell 0.
    /// </summary>
    static bool IsBeside(Enemy guard, Player hero) =>
        guard.ThisGrid is { } own && hero.ThisGrid is { } other && Math.Abs(own.x - other.x) + Math.Abs(own.y - other.y) == 1;
}
