using OutGame.Backend;

/// <summary>Wins the missing stars of stages that are too easy for the hero by now, without a fight.</summary>
public static class CampaignAllClear
{
    /// <summary>The normal stages of the chapter whose stars can be won this way. Hard stages have no stars.</summary>
    public static List<CampaignAutoClearCandidate> Candidates(StageChoice of, out int power)
    {
        List<CampaignAutoClearCandidate> found = [];
        power = (int)Power();
        for (int stage = 0; stage < of.CountOpen(CampaignDifficulty.Normal); stage++)
            if (IsAvailable(of, stage, power))
                found.Add(
                    new()
                    {
                        route = of.RouteOf(CampaignDifficulty.Normal, stage),
                        recommendedCombatPower = of.PowerOf(CampaignDifficulty.Normal, stage),
                        requiredCombatPowerRatio = Ratio(of, stage),
                    }
                );
        return found;
    }

    /// <param name="power">Left out, the hero's own.</param>
    public static bool IsAvailable(StageChoice of, int stage, float? power = null) =>
        CampaignProgressService.GetMaxStars(of.RouteOf(CampaignDifficulty.Normal, stage))
            is > 0
                and < CampaignProgressService.MostStars
        && CampaignCatalogData.MeetsRecommendedCombatPowerRatio(
            power ?? Power(),
            of.PowerOf(CampaignDifficulty.Normal, stage),
            Ratio(of, stage)
        );

    /// <param name="show">Called with true when the request begins, and with false when it has ended.</param>
    /// <returns>False when there was nothing to win, or the server hasn't granted it.</returns>
    public static async Task<bool> Take(StageChoice of, Action<bool> show)
    {
        List<CampaignAutoClearCandidate> stages = Candidates(of, out int power);
        if (stages.Count == 0)
            return false;
        show(true);
        ServerAnswer<CampaignAutoClearStarsResponse> answer;
        try
        {
            answer = await BackendClient.Ask(Request(power, stages, CancellationToken.None));
        }
        finally
        {
            show(false);
        }
        if (answer.Granted is not null)
            return true;
        Refusals.Tell(answer.Refused);
        return false;
    }

    /// <param name="candidates">At least one.</param>
    public static async Task<CampaignAutoClearStarsResponse> Request(
        int playerCombatPower,
        List<CampaignAutoClearCandidate> candidates,
        CancellationToken ct
    )
    {
        if (candidates is not { Count: > 0 })
            throw new ArgumentException("At least one auto-clear candidate is required.", nameof(candidates));
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        CampaignAutoClearStarsResponse answer = await BackendClients.Campaign.AutoClearStarsAsync(
            new()
            {
                idempotencyKey = $"campaignAutoClear:{Guid.NewGuid():N}",
                playerCombatPower = Math.Max(0, playerCombatPower),
                candidates = candidates,
            },
            ct
        );
        if (answer.ok)
            CampaignProgressService.Take(answer.campaignProgress, asked, saveImmediately: true);
        return answer;
    }

    static float Power() => GameManager.Instance.ActivePlayer?.AttributeSystem.GetCombatPower() ?? 0;

    static float Ratio(StageChoice of, int stage) =>
        of.Chapter?.GetSweepCombatPowerRatio(CampaignDifficulty.Normal, stage) ?? 0;
}
