using OutGame.Backend;

/// <summary>Wins the missing stars of stages that are too easy for the hero by now, without a fight.</summary>
public static class CampaignAllClear
{
    /// <summary>The normal stages of the chapter whose stars can be won this way. Hard stages have no stars.</summary>
    public static List<CampaignAutoClearCandidate> Candidates(StageChoice of, out int power)
    {
        List<CampaignAutoClearCandidate> found = [];
        power = (int)Power();
        for (int i = 0; i < of.CountOpen(CampaignDifficulty.Normal); i++)
        {
            CampaignStage stage = of.At(CampaignDifficulty.Normal, i);
            if (IsAvailable(stage, power))
                found.Add(
                    new()
                    {
                        route = stage.Route,
                        recommendedCombatPower = stage.Power,
                        requiredCombatPowerRatio = Ratio(stage),
                    }
                );
        }
        return found;
    }

    /// <param name="power">Left out, the hero's own.</param>
    public static bool IsAvailable(CampaignStage stage, float? power = null) =>
        CampaignProgressService.GetMaxStars(stage.Route) is > 0 and < CampaignProgressService.MostStars
        && CampaignCatalogData.MeetsRecommendedCombatPowerRatio(power ?? Power(), stage.Power, Ratio(stage));

    /// <param name="show">Called with true when the request begins, and with false when it has ended.</param>
    public static async Task Take(StageChoice of, Action<bool> show)
    {
        // The player may turn to another chapter meanwhile.
        List<CampaignAutoClearCandidate> stages = Candidates(of, out int power);
        if (stages.Count == 0)
            return;
        show(true);
        ServerAnswer<CampaignAutoClearStarsResponse> answer;
        try
        {
            answer = await Request(power, stages, CancellationToken.None);
        }
        finally
        {
            show(false);
        }
        // When only the answer was lost, the stars are there by now.
        bool areWon =
            answer.Granted is not null
            || answer.IsUnanswered
                && stages.TrueForAll(static stage =>
                    CampaignProgressService.GetMaxStars(stage.route) == CampaignProgressService.MostStars
                );
        if (!areWon)
            Refusals.Tell(answer.Refused);
    }

    /// <param name="candidates">At least one.</param>
    public static async Task<ServerAnswer<CampaignAutoClearStarsResponse>> Request(
        int playerCombatPower,
        List<CampaignAutoClearCandidate> candidates,
        CancellationToken ct
    )
    {
        if (candidates is not { Count: > 0 })
            throw new ArgumentException("At least one auto-clear candidate is required.", nameof(candidates));
        ServerAnswer<CampaignAutoClearStarsResponse> said = await BackendClient.Pay(
            new CampaignAutoClearStarsRequest
            {
                playerCombatPower = Math.Max(0, playerCombatPower),
                candidates = candidates,
            },
            (wish, _) => BackendClients.Campaign.AutoClearStarsAsync(wish, ct),
            newKey: $"campaignAutoClear:{Guid.NewGuid():N}"
        );
        if (said.Granted is { } granted)
            CampaignProgressService.Take(granted.campaignProgress, said.Asked, saveImmediately: true);
        // The stars may have been given all the same.
        else if (said.IsUnanswered)
            await CampaignProgressService.ReadAheadAsync();
        return said;
    }

    static float Power() => GameManager.Instance.ActivePlayer?.AttributeSystem.GetCombatPower() ?? 0;

    static float Ratio(CampaignStage stage) =>
        stage.Chapter?.GetSweepCombatPowerRatio(stage.Route.difficulty, stage.Route.stageIndex) ?? 0;
}
