using System.Globalization;

namespace Server;

/// <summary>Shows the passes, and gives the reward of each level once on each side.</summary>
static class Passes
{
    const string NoSuchPass = "ERR_PASS_NOT_FOUND",
        NotReached = "ERR_LEVEL_NOT_REACHED",
        Already = "ERR_ALREADY_CLAIMED",
        WrongSide = "ERR_INVALID_TRACK";
    const string Left = "free",
        Right = "premium",
        Reason = "pass_points";

    [Function("gamePassGetList")]
    static PassListResponse List(Account account, PassListRequest asked) =>
        new() { ok = true, seasons = [.. Pass.All(account).Select(Tell)] };

    [Function("gamePassGetDetail")]
    static PassDetailResponse Get(Account account, PassDetailRequest asked) =>
        Pass.Find(account, asked.passId) is { } pass
            ? new() { ok = true, season = Tell(pass) }
            : throw new RefusedException("NOT_FOUND", "There is no such pass.");

    /// <summary>
    /// Gives the reward of the next level only. Rewards are taken in order, so a skipped one would be lost.
    /// </summary>
    [Function("gamePassClaimReward")]
    static PassClaimResponse Claim(Account account, PassClaimRequest asked)
    {
        if (Pass.Find(account, asked.passId) is not { } pass)
            return Refuse(NoSuchPass);
        if (asked.track != Left)
            return Refuse(WrongSide);
        int next = pass.Claim.left + 1;
        if (asked.level < pass.Rules.NumberOf(next))
            return Refuse(Already);
        if (next > pass.Reached || asked.level != pass.Rules.NumberOf(next))
            return Refuse(NotReached);
        pass.Claim.left = next;
        return new()
        {
            ok = true,
            passId = pass.Id,
            level = asked.level,
            track = Left,
            rewards = Pay(account, [pass.Rules.GiftAt(next, isRight: false)]),
        };

        PassClaimResponse Refuse(string error) =>
            new()
            {
                passId = asked.passId,
                level = asked.level,
                track = asked.track,
                error = error,
            };
    }

    /// <summary>
    /// Takes all rewards that are ready. If there are none, the answer is a refusal, or the device would repeat the
    /// request again and again.
    /// </summary>
    [Function("gamePassClaimAll")]
    static PassClaimAllResponse ClaimAll(Account account, PassClaimAllRequest asked)
    {
        if (Pass.Find(account, asked.passId) is not { } pass)
            return new() { passId = asked.passId };
        int reached = Math.Min(pass.Reached, SeenIn(asked.idempotencyKey));
        var answer = new PassClaimAllResponse { passId = pass.Id };
        List<Gift> gifts = [];
        Take(Left, ref pass.Claim.left);
        if (pass.HasRight(reached))
            Take(Right, ref pass.Claim.right);
        answer.ok = gifts.Count > 0;
        answer.rewards = Pay(account, gifts);
        return answer;

        void Take(string side, ref int paid)
        {
            while (paid < reached)
            {
                paid++;
                answer.claimedLevels.Add(new() { level = pass.Rules.NumberOf(paid), track = side });
                gifts.Add(pass.Rules.GiftAt(paid, side == Right));
            }
        }
    }

    [Function("passAddExp", Again = nameof(TellNow))]
    static PassAddExpResponse Buy(Account account, PassAddExpRequest asked)
    {
        Pass pass = Pass.OfPoints(account);
        bool isBought =
            pass.Id == asked.passId
            && asked.points > 0
            && asked.points <= pass.Rules.CountAt(pass.Rules.levels) - pass.Count
            && Purse.TryChange(account, Purse.StarGem, -asked.points, Reason);
        if (isBought)
            PassPoints.Add(account, asked.points);
        return TellNow(account, new() { ok = isBought });
    }

    /// <summary>
    /// Fills in the current state, also for a repeated answer: the game stores these numbers as they come.
    /// </summary>
    static PassAddExpResponse TellNow(Account account, PassAddExpResponse first)
    {
        Pass pass = Pass.OfPoints(account);
        first.newStarGem = Purse.Of(account)[Purse.StarGem];
        first.newExp = pass.Count;
        first.newLevel = pass.Reached;
        return first;
    }

    /// <summary>
    /// The highest level that the player had seen when claiming. It is part of the key if the game has shown the
    /// rewards before the server confirmed them. Levels reached since then are left for the player to claim.
    /// </summary>
    static int SeenIn(string key) =>
        key.Split(':') is ["claim", "passAll", _, var level, ..]
        && int.TryParse(level, NumberStyles.None, CultureInfo.InvariantCulture, out int seen)
            ? seen
            : int.MaxValue;

    static PassItemFb Tell(Pass pass)
    {
        PassRules rules = pass.Rules;
        PassClaim claim = pass.Claim;
        int reached = pass.Reached;
        return new()
        {
            passId = pass.Id,
            season = new()
            {
                titleStringId = rules.title,
                seasonStringId = rules.season,
                campaignChapterId = rules.chapter,
                thumbnailKey = rules.thumbnail,
                maxLevel = rules.NumberOf(rules.levels),
                progressionMode = rules.mode,
                startDate = rules.seasonDays == 0 ? "" : Account.TextOf(pass.BeginsAtMs),
                endDate = rules.seasonDays == 0 ? "" : Account.TextOf(pass.EndsAtMs),
                iapProductId = ProductOf(pass),
                tiers =
                [
                    .. Enumerable
                        .Range(1, rules.levels)
                        .Select(level => new PassTierFb
                        {
                            level = rules.NumberOf(level),
                            // The game adds up what the levels need, so the first one includes the start.
                            xpRequired = level == 1 ? rules.CountAt(1) : rules.needed,
                            free = Show(rules.GiftAt(level, isRight: false)),
                            premium = Show(rules.GiftAt(level, isRight: true)),
                        }),
                ],
            },
            progress = new()
            {
                currentLevel = rules.mode == PassMode.AstraLevel ? pass.Count : reached,
                currentExp = pass.Count,
                hasPremium = pass.HasRight(reached),
                claimedFreeRewards = Numbers(claim.left),
                claimedPremiumRewards = Numbers(claim.right),
                equipmentDrawCount = rules.mode == PassMode.EquipmentDrawCount ? pass.Count : 0,
            },
        };

        List<int> Numbers(int levels) => [.. Enumerable.Range(1, levels).Select(rules.NumberOf)];
    }

    /// <summary>The product that opens the premium side in the store; empty if it can't be bought.</summary>
    static string ProductOf(Pass pass)
    {
        if (pass.Account.Store == StoreMode.Closed || pass.IsOver)
            return "";
        StorePackage? package = pass
            .Account.Content.All<StorePackage>()
            .FirstOrDefault(package => package.pass == pass.Rules.Name);
        return package?.Name ?? "";
    }

    static List<PassRewardFb> Show(Gift gift) => [new() { id = Rewards.NameOf(gift.item), count = gift.count }];

    static List<PassGrantedRewardDto> Pay(Account account, List<Gift> gifts) =>
        [
            .. Rewards
                .GiveAll(account, gifts)
                .Select(static given => new PassGrantedRewardDto
                {
                    itemId = given.itemId,
                    count = given.count,
                    channel = given.channel,
                    finalCount = given.finalCount,
                }),
        ];
}
