/// <summary>Newcomers are spared: in the very first stage of the campaign it does nothing.</summary>
public sealed class KingSlimeAdditionalAttackEffectModule : CasterAdditionalAttackEffectModule
{
    public override void Execute(EffectContext context)
    {
        if (!IsFirstStage) base.Execute(context);
    }

    static bool IsFirstStage =>
        SaveLoadDataManager.Instance is { CurrentStageIndex: 0 } && CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route)
        && route is { chapterId: CampaignProgressService.Chapter1Id, difficulty: CampaignDifficulty.Normal, stageIndex: 0 };
}
