using System.Collections;
using Engine;

/// <summary>Summons an enemy, or places a thing on the ground.</summary>
public sealed class SummonEffectModule : BaseEffectModule
{
    public required Template summonObject;

    /// <summary>With a range of 0, nothing is summoned onto an occupied cell.</summary>
    public bool isGridEntity;

    /// <summary>How far from the effect a free cell is picked; 0 for the very cell of the effect.</summary>
    public int range;
    public float spawnDelaySeconds;
    public bool playSummonEffect;
    public Template? summonEffectPrefab;

    public override void Execute(EffectContext context)
    {
        if (!CanSummon(context))
            return;
        Grid? cell = FindCell(context);
        Announce(cell);
        if (spawnDelaySeconds > 0 && context.CasterObject is { IsAlive: true })
            context.RunOnCaster(Co_Summon(context, cell));
        else
            Summon(context, cell);
    }

    /// <summary>Summons where it was announced, or on another cell if somebody has stepped there since.</summary>
    IEnumerator Co_Summon(EffectContext context, Grid? announced)
    {
        yield return Wait.Seconds(spawnDelaySeconds);
        if (CanSummon(context))
            Summon(context, announced is not null && Summoning.IsFree(announced) ? announced : FindCell(context));
    }

    void Summon(EffectContext context, Grid? cell)
    {
        using var summoning = new Summoning(context, nameof(SummonEffectModule));
        if (cell is null || summoning.Place(summonObject, cell) is not Enemy enemy)
            return;
        enemy.aiMachine.OnDisableAiTime(Summoning.DazedSeconds);
        (context.Caster as ISummoner)?.RegisterSummon(enemy);
    }

    Grid? FindCell(EffectContext context)
    {
        if (GridRepository.Instance.GetGridAt(context.effectPosition) is not { } middle)
            return null;
        if (range <= 0)
            return isGridEntity && middle.HasMainObject() ? null : middle;
        List<Grid> free = Summoning.FreeAround(middle, range);
        return free.Count == 0 ? null : Game.Of<IChance>().Pick(free);
    }

    void Announce(Grid? cell)
    {
        if (playSummonEffect && summonEffectPrefab is not null && cell is not null)
            Pool.Get(summonEffectPrefab, new(cell.x, cell.y));
    }

    /// <summary>A dead caster stays in the room for a moment, but summons nobody any more.</summary>
    static bool CanSummon(EffectContext context) =>
        context.Caster is not { IsDie: true } && (context.Caster is not ISummoner summoner || summoner.CanSummonMore());
}
