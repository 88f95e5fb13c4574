/// <summary>
/// Measures in a run what the stars of its stage depend on: each field of <see cref="CampaignStageClearMetrics"/>.
/// </summary>
/// <remarks>
/// What was measured must outlive the game, or whoever closes it would be rid of his hits, and of the star for a quick
/// victory. So the save keeps the hits, and the time of a boss who has fallen. An interrupted fight begins anew.
/// </remarks>
sealed class MeasuredRun
{
    CampaignStageRoute? _route;
    CampaignStageClearMetrics _measured = new();

    /// <summary>Counting stops at this number of hits; 0 for no limit.</summary>
    int _mostHits;

    /// <summary>When the boss fight began, in game time.</summary>
    double? _bossSince;

    public bool IsUnderWay => _route is not null;

    /// <param name="route">Without one, nothing is measured.</param>
    /// <param name="hits">Those of a run that goes on after a break.</param>
    /// <param name="bossMilliseconds">How long its boss took; 0 while he stands.</param>
    public void Begin(CampaignStageRoute? route, int hits = 0, int bossMilliseconds = 0)
    {
        _route = route is { IsValid: true } ? route.Copy() : null;
        _mostHits = MostHitsThatCount(_route);
        _bossSince = null;
        _measured = new()
        {
            playerHitCount = Math.Clamp(hits, 0, _mostHits > 0 ? _mostHits : int.MaxValue),
            bossDefeatElapsedMilliseconds = bossMilliseconds > 0 ? bossMilliseconds : -1,
            metricsComplete = true,
        };
    }

    public void CountHit()
    {
        if (_route is null || (_mostHits > 0 && _measured.playerHitCount == _mostHits))
            return;
        _measured.playerHitCount++;
        if (_mostHits > 0)
            SaveLoadDataManager.Instance.SetCampaignObjectivePlayerHitCount(_measured.playerHitCount, saveToDisk: true);
    }

    /// <summary>Only the first call of a fight counts.</summary>
    public void BeginBoss(double now)
    {
        if (_route is not null)
            _bossSince ??= now;
    }

    public void EndBoss(double now)
    {
        if (_bossSince is not { } since || _measured.bossDefeatElapsedMilliseconds >= 0)
            return;
        _measured.bossDefeatElapsedMilliseconds = (int)MathF.Round((float)(now - since) * 1000);
        SaveLoadDataManager.Instance.ActiveRun.bossMilliseconds = _measured.bossDefeatElapsedMilliseconds;
    }

    /// <summary>The values are marked as incomplete when another stage was measured.</summary>
    public CampaignStageClearMetrics Of(CampaignStageRoute? route) =>
        _route?.IsSame(route) == true ? _measured.Copy() : new();

    /// <summary>
    /// One more hit than a star allows, because further ones change nothing. 0 where no star depends on hits.
    /// </summary>
    static int MostHitsThatCount(CampaignStageRoute? route)
    {
        if (route is not { difficulty: CampaignDifficulty.Normal })
            return 0;
        int allowed = CampaignProgressService
            .GetObjectiveDefinitions(
                CampaignCatalogData.LoadDefault().GetChapter(route.chapterId),
                route.difficulty,
                route.stageIndex
            )
            .Where(static goal => goal.type == CampaignStageObjectiveType.HitCountAtMost)
            .Select(static goal => goal.intValue)
            .DefaultIfEmpty(-1)
            .Max();
        return allowed is < 0 or int.MaxValue ? 0 : allowed + 1;
    }
}
