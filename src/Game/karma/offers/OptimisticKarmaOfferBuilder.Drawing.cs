using System.Globalization;

public static partial class OptimisticKarmaOfferBuilder
{
    /// <summary>
    /// One offer while it is drawn. All random numbers come from one generator, so their order matters.
    /// </summary>
    sealed class Drawing
    {
        readonly BuildInputs _asked;
        readonly KarmaModeProfile? _profile;

        /// <summary>Whether the run has a seed from which the server can draw the same cards.</summary>
        readonly bool _isIssued;

        /// <summary>
        /// Whether the grade of a gain is drawn first. Otherwise all gains are drawn by their weights.
        /// </summary>
        readonly bool _isByGrade;
        readonly Func<double> _draw;
        readonly List<KarmaPositiveEffect> _gains;
        readonly List<KarmaNegativeEffect> _prices;
        readonly HashSet<string> _groups = [],
            _usedPrices = [];

        public Drawing(BuildInputs asked, IEnumerable<KarmaPositiveEffect> gains)
        {
            _asked = asked;
            KarmaRngContract? contract =
                asked.Contract is { IsIssued: true } issued && IsSupportedAlgorithmVersion(issued.algorithmVersion)
                    ? issued
                    : null;
            _isIssued = contract is not null;
            _profile = UsesModeProfile(contract?.algorithmVersion) ? asked.ModeProfile : null;
            _isByGrade = contract is not (null or { algorithmVersion: ClientAlgorithmVersionV2 });
            bool isLatest = IsLatestCatalogVersion(contract?.catalogVersion);
            _draw = CreateSeededRng(
                contract is null
                    ? StableHash.Of(
                        string.Create(CultureInfo.InvariantCulture, $"{asked.RunId}:karma:l{asked.KarmaLevel}:legacy")
                    )
                    : unchecked((uint)contract.seed)
                        ^ StableHash.Of(string.Create(CultureInfo.InvariantCulture, $"karma:l{asked.KarmaLevel}"))
            );
            // Sorted, or moving a card in the content would change the offers of runs in progress.
            _gains =
            [
                .. gains
                    .Where(gain => IsOffered(gain, isLatest))
                    .OrderBy(gain => gain.EffectId, StringComparer.Ordinal),
            ];
            _prices =
            [
                .. (_profile?.GetCandidates() ?? asked.NegativePool ?? [])
                    .Where(price => asked.AcquiredNegativeIds?.Contains(price.EffectId) != true && IsPossible(price))
                    .OrderBy(price => price.EffectId, StringComparer.Ordinal),
            ];
        }

        public BuildResult Build()
        {
            var result = new BuildResult { SeedSource = _isIssued ? "authoritativeSeed" : "legacyStableHash" };
            if (_gains.Count == 0)
            {
                result.BailReason = $"empty positive pool pos=0 playerType={_asked.PlayerType}";
                return result;
            }
            int most = _asked.MaxCardCount < 1 ? MostCards : _asked.MaxCardCount;
            while (result.Cards.Count < most && _gains.Count > 0)
            {
                KarmaPositiveEffect gain = DrawGain();
                _gains.Remove(gain);
                if (GroupOf(gain) is { Length: > 0 } group)
                    _groups.Add(group);
                result.ContainsRandomBlessReward |= gain is KarmaPositiveRandomBlessingEffect;
                KarmaNegativeEffect? price = DrawPrice(gain) ?? FallbackFor(gain);
                // The gain is left out, but its group stays used: otherwise the offers of runs in progress would
                // change.
                if (price is null && _profile is not null)
                    continue;
                if (price is not null)
                    _usedPrices.Add(price.EffectId);
                result.Cards.Add(
                    new(gain.EffectId, price?.EffectId ?? GetFixedNegativeEffectId(gain.Grade), gain.Grade)
                );
            }
            result.CardsHash = ComputeKarmaCardsHash(result.Cards);
            return result;
        }

        bool IsOffered(KarmaPositiveEffect gain, bool isLatest)
        {
            bool isTaken = _asked.AcquiredPositiveIds?.Contains(gain.EffectId) == true,
                isInCatalog = isLatest || !gain.isOnlyInNewestCatalog,
                isForHero = !_isIssued || gain.IsAvailableForPlayerType(_asked.PlayerType);
            if (isTaken || !isInCatalog || !isForHero || _asked.AdditionalEligibility?.Invoke(gain) == false)
                return false;
            // The server can switch off single cards. Without a profile every gain costs health, and that may be off,
            // too.
            return !RunContentPolicyRuntimeService.IsKarmaPositiveDisabled(gain.EffectId)
                && (
                    _profile is not null
                    || !RunContentPolicyRuntimeService.IsKarmaNegativeDisabled(GetFixedNegativeEffectId(gain.Grade))
                );
        }

        bool IsPossible(KarmaNegativeEffect price) =>
            !RunContentPolicyRuntimeService.IsKarmaNegativeDisabled(price.EffectId)
            && (!_isIssued || price.IsAvailableForPlayerType(_asked.PlayerType))
            && _asked.NegativeEligibility?.Invoke(price) != false;

        bool FitsTogether(KarmaPositiveEffect gain, KarmaNegativeEffect price) =>
            _asked.IsPairAllowed?.Invoke(gain, price) != false;

        string? GroupOf(KarmaPositiveEffect gain) => _asked.ResolveGroupId?.Invoke(gain);

        KarmaPositiveEffect DrawGain()
        {
            if (!_isByGrade)
                return ByWeight(OfNewGroups(_gains));
            int grade = Nearest(_profile is null ? KarmaModeProfile.RollUsualGrade(_draw) : _profile.RollGrade(_draw));
            return Any(OfNewGroups(_gains.FindAll(gain => gain.Grade == grade)));
        }

        /// <summary>
        /// The wanted grade if any gain of it is left, else the next higher one, else the next lower one.
        /// </summary>
        int Nearest(int wanted) =>
            _gains.Select(static gain => gain.Grade).MinBy(grade => (grade < wanted, Math.Abs(grade - wanted)));

        List<KarmaPositiveEffect> OfNewGroups(List<KarmaPositiveEffect> gains)
        {
            List<KarmaPositiveEffect> fresh = gains.FindAll(gain =>
                GroupOf(gain) is not { Length: > 0 } group || !_groups.Contains(group)
            );
            return fresh.Count > 0 ? fresh : gains;
        }

        KarmaPositiveEffect ByWeight(List<KarmaPositiveEffect> gains)
        {
            float total = 0;
            foreach (KarmaPositiveEffect gain in gains)
                total += WeightOf(gain);
            float roll = (float)(_draw() * total),
                passed = 0;
            foreach (KarmaPositiveEffect gain in gains)
            {
                passed += WeightOf(gain);
                if (passed > roll)
                    return gain;
            }
            return gains[^1];
        }

        static float WeightOf(KarmaPositiveEffect gain) =>
            float.IsFinite(gain.weight) && gain.weight > 0 ? gain.weight : 1;

        KarmaNegativeEffect? DrawPrice(KarmaPositiveEffect gain)
        {
            List<KarmaNegativeEffect> fitting = _prices.FindAll(price =>
                FitsTogether(gain, price) && (_profile is null || !_usedPrices.Contains(price.EffectId))
            );
            if (fitting.Count == 0)
                return null;
            List<KarmaNegativeEffect> ofGrade = fitting.FindAll(price => price.Grade == gain.Grade);
            // The first of these that isn't empty: unused prices of the gain's grade, all of that grade, unused ones of
            // any grade, all.
            List<KarmaNegativeEffect> from = Array.Find([Unused(ofGrade), ofGrade, Unused(fitting)], prices =>
                prices.Count > 0
            ) ?? fitting;
            if (_profile is null)
                return Any(from);

            float total = 0;
            foreach (KarmaNegativeEffect price in from)
                total += _profile.GetWeight(price);
            if (total <= 0)
                return null;
            double roll = _draw() * total;
            foreach (KarmaNegativeEffect price in from)
            {
                roll -= _profile.GetWeight(price);
                if (roll < 0)
                    return price;
            }
            return from[^1];
        }

        /// <summary>
        /// The curse that a profile gives when none of its others is left. Null without a profile, and when this offer
        /// can't have that curse.
        /// </summary>
        KarmaNegativeEffect? FallbackFor(KarmaPositiveEffect gain)
        {
            if (_profile?.GetFallback(gain.Grade) is not { } price || _usedPrices.Contains(price.EffectId))
                return null;
            return IsPossible(price) && FitsTogether(gain, price) ? price : null;
        }

        List<KarmaNegativeEffect> Unused(List<KarmaNegativeEffect> prices) =>
            prices.FindAll(price => !_usedPrices.Contains(price.EffectId));

        T Any<T>(List<T> from) => from[(int)(_draw() * from.Count)];
    }
}
