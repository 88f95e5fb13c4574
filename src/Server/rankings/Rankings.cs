using System.Globalization;

namespace Server;

/// <summary>
/// The rankings. The scores follow from what the server knows of an account, not from what a device reports.
/// </summary>
static class Rankings
{
    public const string Power = "combat_power",
        Challenge = "challenge_mode",
        Feats = "achievement_score",
        Raid = "border_blockade";

    /// <summary>Those that are always there. Each needs a line in <see cref="Submit"/>.</summary>
    static readonly IReadOnlyList<string> _lasting = [Power, Challenge, Feats];

    const string AllTime = "all_time",
        IsOver = "final",
        NoScore = "NO_SCORE";
    const int Podium = 3,
        MostAround = 50;

    /// <summary>
    /// The last rank that a player without a score is shown: as many below the podium as others see around themselves.
    /// </summary>
    const int LastForStrangers = Podium + MostAround + 1 + MostAround;

    [Function("gameLeaderboardGet")]
    static LeaderboardGetResponse Get(Account account, LeaderboardGetRequest asked) =>
        _lasting.Contains(asked.category)
            ? Tell(account, asked, asked.category, Travellers.On(account, asked.category), new() { seasonId = AllTime })
            : new()
            {
                ok = true,
                category = asked.category,
                unsupported = true,
            };

    [Function("gameBorderBlockadeLeaderboardGet")]
    static LeaderboardGetResponse GetRaid(Account account, LeaderboardGetRequest asked)
    {
        if (RaidSeason.Find(account, asked.contentSeasonId) is not { } season)
            return new()
            {
                ok = true,
                category = Raid,
                unsupported = true,
            };
        return Tell(
            account,
            asked,
            season.ContentId,
            Travellers.On(account, season),
            new()
            {
                seasonId = season.ContentId,
                contentSeasonId = season.ContentId,
                seasonNumber = season.Number,
                readOnly = true,
                resultState = season.EndsAtMs <= account.NowMs ? IsOver : "",
            }
        );
    }

    /// <summary>Enters the player's score in a ranking if it is better than the last one.</summary>
    [Function("gameLeaderboardSubmit")]
    static LeaderboardSubmitResponse Submit(Account account, LeaderboardSubmitRequest asked)
    {
        var answer = new LeaderboardSubmitResponse { ok = true, boardId = asked.category };
        (long first, long second) = asked.category switch
        {
            // On a server for developers any score is accepted, for trying things out.
            Power or Challenge when account.IsOnTrial => (asked.scorePrimary, asked.scoreSecondary),
            Power => (Math.Min(asked.scorePrimary, OwnedPower.Of(account)), 0),
            Challenge => ModeProgress.FarthestInChallenge(account, asked.scoreSecondary),
            Feats => (Achievements.ScoreOf(account), 0),
            _ => (0L, 0L),
        };
        if (first < 1)
        {
            answer.reason = NoScore;
            return answer;
        }
        Board board = account.Board(asked.category);
        answer.updated = board.Mine is not { } best || (first, second).CompareTo((best.First, best.Second)) > 0;
        if (answer.updated)
            board.Put(
                first,
                second,
                ShownPlayer.Of(account, asked.category == Challenge ? PointsOf(first, second) : PointsOf(first)).Text
            );
        return answer;
    }

    /// <summary>Updates the player's name and portrait in all rankings.</summary>
    /// <returns>False if the player isn't in any ranking yet.</returns>
    public static bool ShowAnew(Account account)
    {
        bool stands = false;
        foreach (string? name in (IEnumerable<string?>)[.. _lasting, RaidSeason.Now(account)?.ContentId])
        {
            if (name is null || account.Board(name) is not { Mine: { } mine } board)
                continue;
            board.Put(mine.First, mine.Second, ShownPlayer.Of(account, ShownPlayer.Read(mine.Text).Points).Text);
            stands = true;
        }
        return stands;
    }

    public static string PointsOf(long score) => score.ToString("N0", CultureInfo.InvariantCulture);

    public static string PointsOf(long level, long floor) =>
        string.Create(CultureInfo.InvariantCulture, $"Lv.{level} / {floor}F");

    static LeaderboardGetResponse Tell(
        Account account,
        LeaderboardGetRequest asked,
        string board,
        IReadOnlyList<Score> travellers,
        LeaderboardGetResponse answer
    )
    {
        var places = new Places(account.Board(board), travellers);
        int mine = places.Mine ?? 0,
            around = Math.Clamp(asked.contextRadius, 1, MostAround),
            from = Math.Max(Podium + 1, mine - around);
        answer.ok = true;
        answer.category = asked.category;
        answer.boardId = board;
        answer.entries = Entries(1, Podium);
        answer.contextEntries = Entries(from, mine == 0 ? LastForStrangers : mine + around);
        answer.contextEllipsis = from > Podium + 1;
        answer.myRank = mine;
        // Players are among their neighbours, unless they are on the podium.
        if (mine > 0)
            answer.myEntry = Own(answer.contextEntries) ?? Own(answer.entries);
        return answer;

        static LeaderboardEntryDto? Own(List<LeaderboardEntryDto> entries) => entries.Find(static entry => entry.isMe);
        List<LeaderboardEntryDto> Entries(int first, int last) =>
            [.. places.List(first, last).Select((score, index) => Entry(account, score, first + index))];
    }

    /// <summary>The text has the exact score; the number can't be higher than two billion.</summary>
    static LeaderboardEntryDto Entry(Account account, Score score, int place)
    {
        ShownPlayer shown = ShownPlayer.Read(score.Text);
        return new()
        {
            rank = place,
            displayName = shown.Name,
            avatarId = shown.Avatar,
            frameId = shown.Frame,
            scoreText = shown.Points,
            scorePrimary = (int)Math.Min(score.First, int.MaxValue),
            scoreSecondary = (int)score.Second,
            isMe = score.Account == account.Id,
        };
    }
}
