using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>Snakes strike at the target, one after the other, each from one of three sides.</summary>
public sealed class GorgonSkill2EffectModule : BaseEffectModule
{
    const int MostDraws = 11;
    static readonly IReadOnlyList<(Vector2Int Aside, Vector2Int Along, string State, int Wide)> _sides =
    [
        (new(-2, 0), new(1, 0), "Side", 1),
        (new(0, 2), new(0, 1), "Forward", 1),
        (new(2, 0), new(1, 0), "Side", -1),
    ];

    /// <summary>The snake. It looks to the right and goes by itself.</summary>
    public required Template effectPrefab;
    public required AttackData sideAttack;
    public int attackCount = 3;
    public float attackDelay = 0.8f;

    public override void Execute(EffectContext context) => context.RunOnCaster(Co_Strike(context));

    IEnumerator Co_Strike(EffectContext context)
    {
        for (int i = 0; i < attackCount && context.Caster is { IsDie: false } caster; i++)
        {
            // In a corner no side may be free, and then this strike is spent.
            bool hasStruck = false;
            for (int draws = 0; draws < MostDraws && !hasStruck; draws++)
                hasStruck = TryStrike(context, caster);
            yield return Wait.Seconds(attackDelay);
        }
    }

    bool TryStrike(EffectContext context, Character caster)
    {
        if (
            context.FindTargets() is not { Positions: [var target, ..] }
            || GridRepository.Instance.CellAt(target) is not { } middle
        )
            return false;
        (Vector2Int aside, Vector2Int along, string state, int wide) = Game.Of<IChance>().Pick(_sides);
        if (
            GridRepository.Instance.GetGridAt(middle.pos + aside)
            is not { IsWalkable: true, GridEntity: not IStopsProjectiles } spot
        )
            return false;
        SceneObject snake = Pool.Get(effectPrefab, Character.PlaceOf(spot));
        snake.LocalScale = new(wide, 1);
        snake.GetInChildren<Animator>()?.Play(state);
        CharacterAudio.TryPlayGorgonSound(caster.Object, "snakeeyecast", Character.PlaceOf(spot));
        var step = new Vector3(along.x, along.y, 0);
        caster.AttackSystem.GenerateAttack(
            sideAttack,
            caster,
            targetingResult: new([target + step, target, target - step])
        );
        return true;
    }
}
