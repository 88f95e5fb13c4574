using System.Globalization;
using Engine;

/// <summary>
/// The cards of a level. They are drawn once and saved with the run before the player sees them, so closing and opening
/// the game brings no better ones.
/// </summary>
public sealed class KarmaOffers(KarmaManager karma)
{
    /// <summary>Stands for no card. In saves it also marks an offer that the player hasn't answered yet.</summary>
    public const int NoCard = -1;

    /// <summary>
    /// The offer for that level, which from now on isn't owed any more. It is drawn and saved unless the run has it
    /// already. Null when no card is left.
    /// </summary>
    public KarmaOfferSnapshotData? DrawOnce(int level)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ActiveRunData run = save.ActiveRun;
        if (run.karmaOfferSnapshots.Find(offer => offer.IsUsable && offer.karmaLevel == level) is { } known)
        {
            run.owedKarmaChoiceLevels.Remove(level);
            return known;
        }
        KarmaOfferSnapshotData? drawn = Draw(run, level);
        if (drawn is not null)
            run.karmaOfferSnapshots.Add(drawn);
        run.owedKarmaChoiceLevels.Remove(level);
        Keep(save, drawn is null ? $"karma-no-cards:{level}" : $"karma-offer-exposed:{level}");
        return drawn;
    }

    /// <summary>
    /// Draws once for a run that nobody plays. The first time takes longest, and would otherwise come in a fight.
    /// </summary>
    public void Rehearse() => Draw(new(), 1);

    /// <summary>Saves the run at once.</summary>
    public static void Keep(SaveLoadDataManager save, string reason)
    {
        save.SyncPersistedActiveRunRuntimeState(reason);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>
    /// The contract of the run, with the seed from which all its cards follow. A missing one is made, and so is one for
    /// an algorithm that no longer exists.
    /// </summary>
    public static KarmaRngContract EnsureClientKarmaContract(ActiveRunData run, string runId, PlayerType hero)
    {
        if (
            run.karmaRng is { IsIssued: true } known
            && OptimisticKarmaOfferBuilder.IsSupportedAlgorithmVersion(known.algorithmVersion)
        )
            return known;
        int player = Math.Max(0, (int)hero);
        run.karmaRng = new()
        {
            seed = Math.Max(
                1,
                StableHash.Of(
                    string.Create(CultureInfo.InvariantCulture, $"{run.runSeed}|{runId}|karma|player:{player}")
                )
            ),
            playerType = player,
            catalogVersion = KarmaRngContract.CurrentCatalog,
            algorithmVersion = OptimisticKarmaOfferBuilder.GetClientAlgorithmVersion(run.progress.gameMode),
        };
        return run.karmaRng;
    }

    public static string BuildKarmaOfferKey(string? runId, long karmaSeed, int level)
    {
        uint hash = StableHash.Of(
            string.Create(CultureInfo.InvariantCulture, $"{runId}|seed:{karmaSeed}|karma:l{level}")
        );
        return string.Create(CultureInfo.InvariantCulture, $"karma_l{Math.Max(0, level)}_{hash:x8}");
    }

    /// <summary>A card as the screen shows it. A curse that no longer exists is replaced by one that does.</summary>
    public KarmaChoiceUIController.KarmaChoiceData ToChoice(KarmaOfferSnapshotData offer, int index)
    {
        KarmaOfferCardSnapshotData card = offer.cards[index];
        KarmaNegativeEffect? price = ResolveNegativeEffectOrFixed(card.negativeEffectId, card.grade);
        return new()
        {
            id = IdOf(offer, index),
            grade = card.grade,
            title = string.Create(CultureInfo.InvariantCulture, $"Karma Level {offer.karmaLevel}"),
            positiveEffectId = card.positiveEffectId,
            positiveDescription = karma.GetEffectById(card.positiveEffectId)?.GetDescription() ?? "",
            positiveColor = new(0.1f, 0.8f, 0.2f),
            negativeEffectId = price?.EffectId ?? card.negativeEffectId,
            negativeDescription = price?.GetDescription() ?? "",
            negativeColor = new(0.8f, 0.2f, 0.1f),
            negativeDurationFloors = card.negativeDurationFloors,
            rewardBlessItemId = card.rewardBlessItemId,
            rewardBlessTags = [.. card.rewardBlessTags],
        };
    }

    /// <summary>The place of that card in the offer, or <see cref="NoCard"/>.</summary>
    public static int PlaceOf(KarmaOfferSnapshotData offer, string? id)
    {
        for (int place = 0; place < offer.cards.Count; place++)
            if (IdOf(offer, place) == id)
                return place;
        return NoCard;
    }

    public KarmaNegativeEffect? ResolveNegativeEffectOrFixed(string? negativeEffectId, int grade) =>
        karma.GetEffectById(negativeEffectId) as KarmaNegativeEffect
        ?? (
            ProfileOf(SaveLoadDataManager.Instance.ActiveRun) is { } profile
                ? profile.GetFallback(grade)
                : karma.GetEffectById(OptimisticKarmaOfferBuilder.GetFixedNegativeEffectId(grade))
                    as KarmaNegativeEffect
        );

    /// <summary>What cards cost in that run. Null in the tutorial and in modes without a profile.</summary>
    KarmaModeProfile? ProfileOf(ActiveRunData run)
    {
        if (run.progress.currentStage is StageType.Tutorial)
            return null;
        KarmaCardCatalog catalog = karma.cardCatalog;
        string version = run.karmaRng.algorithmVersion;
        return run.progress.gameMode switch
        {
            GameModeType.Normal when OptimisticKarmaOfferBuilder.UsesModeProfile(version) =>
                run.campaignRoute?.difficulty == CampaignDifficulty.Hard ? catalog.hellProfile : catalog.normalProfile,
            GameModeType.Classic when version == OptimisticKarmaOfferBuilder.ClientAlgorithmVersionV5 =>
                catalog.normalProfile,
            _ => null,
        };
    }

    static string IdOf(KarmaOfferSnapshotData offer, int index) =>
        string.Create(CultureInfo.InvariantCulture, $"{offer.offerKey}|{index}");

    KarmaOfferSnapshotData? Draw(ActiveRunData run, int level)
    {
        KarmaCardCatalog catalog = karma.cardCatalog;
        PlayerType hero = GameManager.Instance.currentPlayerType;
        string runId =
            run.runId.Length > 0
                ? run.runId
                : string.Create(CultureInfo.InvariantCulture, $"local:{run.progress.gameMode}:{run.runSeed}");
        KarmaRngContract contract = EnsureClientKarmaContract(run, runId, hero);
        KarmaModeProfile? profile = ProfileOf(run);
        List<KarmaPositiveEffect> ofStage = GainsOfStage(catalog, hero);
        OptimisticKarmaOfferBuilder.BuildInputs inputs = InputsFor(
            catalog,
            profile,
            isTaught: run.progress.currentStage == StageType.Tutorial
        );
        inputs.RunId = runId;
        inputs.Contract = contract;
        inputs.KarmaLevel = level;
        inputs.PlayerType = hero;
        inputs.AllPositives = ofStage.Count > 0 ? ofStage : catalog.GetAllPositives();
        OptimisticKarmaOfferBuilder.BuildResult drawn = OptimisticKarmaOfferBuilder.Build(inputs);
        if (drawn.Cards.Count == 0 && ofStage.Count > 0)
        {
            Log.Warning($"[karma] the stage has no card left for {hero} at level {level}; all cards are offered");
            inputs.AllPositives = catalog.GetAllPositives();
            drawn = OptimisticKarmaOfferBuilder.Build(inputs);
        }
        string offerKey = BuildKarmaOfferKey(runId, contract.seed, level);
        DrawBlessings(drawn.Cards, offerKey);
        if (drawn.Cards.Count == 0)
        {
            Log.Warning($"[karma] no card is left for level {level}. {drawn.BailReason}");
            return null;
        }
        return Snapshot(level, offerKey, contract, profile, drawn.Cards);
    }

    /// <summary>
    /// What the hero already has, and what cards may cost him. The tutorial offers only simple cards.
    /// </summary>
    OptimisticKarmaOfferBuilder.BuildInputs InputsFor(
        KarmaCardCatalog catalog,
        KarmaModeProfile? profile,
        bool isTaught
    )
    {
        List<KarmaNegativeEffect> prices = PricesOfStage();
        return new()
        {
            AcquiredPositiveIds = karma.Cards.Gains,
            AcquiredNegativeIds = karma.Cards.Curses,
            NegativePool = prices,
            ResolveGroupId = catalog.GetGroupId,
            IsPairAllowed = KarmaCardPairingRules.IsPairAllowed,
            ModeProfile = profile,
            AdditionalEligibility = isTaught ? gain => gain.IncludeInTutorialKarmaOfferPool() : null,
            NegativeEligibility =
                isTaught ? price => price.IncludeInTutorialKarmaOfferPool()
                : prices.Count > 0 ? prices.Contains
                : null,
        };
    }

    static KarmaOfferSnapshotData Snapshot(
        int level,
        string offerKey,
        KarmaRngContract contract,
        KarmaModeProfile? profile,
        List<OptimisticKarmaOfferBuilder.BuiltCard> cards
    ) =>
        new()
        {
            karmaLevel = level,
            offerKey = offerKey,
            cardsHash = OptimisticKarmaOfferBuilder.ComputeKarmaCardsHash(cards),
            catalogVersion = contract.catalogVersion,
            algorithmVersion = contract.algorithmVersion,
            cards = cards.ConvertAll(card => new KarmaOfferCardSnapshotData
            {
                positiveEffectId = card.PositiveEffectId,
                negativeEffectId = card.NegativeEffectId,
                grade = card.Grade,
                negativeDurationFloors = profile?.GetDuration(card.NegativeEffectId) ?? 0,
                rewardBlessItemId = card.RewardBlessItemId,
                rewardBlessTags = [.. card.RewardBlessTags ?? []],
            }),
        };

    /// <summary>
    /// Draws the blessings that cards give. A card for which no blessing is left is taken out of the offer. It goes
    /// from the last card to the first, because each draw depends on the card's place and removing one moves those
    /// behind it.
    /// </summary>
    void DrawBlessings(List<OptimisticKarmaOfferBuilder.BuiltCard> cards, string offerKey)
    {
        for (int index = cards.Count - 1; index >= 0; index--)
        {
            OptimisticKarmaOfferBuilder.BuiltCard card = cards[index];
            if (karma.GetEffectById(card.PositiveEffectId) is not KarmaPositiveRandomBlessingEffect)
                continue;
            if (
                KarmaPositiveRandomBlessingEffect.TryResolveDeterministicReward(
                    offerKey,
                    index,
                    card.PositiveEffectId,
                    out int item,
                    out List<string> tags
                )
            )
                cards[index] = card with { RewardBlessItemId = item, RewardBlessTags = tags };
            else
                cards.RemoveAt(index);
        }
    }

    /// <summary>Empty when the stage has no cards of its own and offers all.</summary>
    static List<KarmaPositiveEffect> GainsOfStage(KarmaCardCatalog catalog, PlayerType hero) =>
        [
            .. StageManager
                .Instance.GetActiveKarmaPositivePool(hero)
                .OfType<KarmaPositiveEffect>()
                .Where(gain => !catalog.IsRetired(gain)),
        ];

    /// <summary>Empty when all cards of the stage cost health.</summary>
    static List<KarmaNegativeEffect> PricesOfStage() =>
        StageManager.Instance.TryGetActiveKarmaNegativePool(out List<KarmaCardEffect> pool)
            ? [.. pool.OfType<KarmaNegativeEffect>()]
            : [];
}
