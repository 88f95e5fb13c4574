namespace Server;

/// <summary>
/// The rankings: those of <see cref="LastingBoard"/>, and one for each season of the raid.
/// </summary>
static class Rankings
{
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
        LastingBoard.Find(asked.category) is { } board
            ? Tell(account, asked, board.Name, Travellers.On(account, board), new() { seasonId = AllTime })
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
                category = RankingNames.Raid,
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
        if (PointsOf(account, asked) is not { First: >= 1 } points)
        {
            answer.reason = NoScore;
            return answer;
        }
        Board board = account.Board(asked.category);
        long second = points.Floor ?? 0;
        answer.updated = board.Mine is not { } best || (points.First, second).CompareTo((best.First, best.Second)) > 0;
        if (answer.updated)
            board.Put(points.First, second, ShownPlayer.Of(account, points.Text).Text);
        return answer;
    }

    /// <summary>Null for a board to which no scores are sent.</summary>
    static Points? PointsOf(Account account, LeaderboardSubmitRequest asked)
    {
        if (LastingBoard.Find(asked.category)?.PointsOf(account, asked) is not { } points)
            return null;
        // On a server for developers any score is accepted, for trying things out.
        return account.IsOnTrial ? new(asked.scorePrimary, points.Floor is null ? null : asked.scoreSecondary) : points;
    }

    /// <summary>Updates the player's name and portrait in all rankings.</summary>
    /// <returns>False if the player isn't in any ranking yet.</returns>
    public static bool ShowAnew(Account account)
    {
        bool stands = false;
        foreach (
            string? name in (IEnumerable<string?>)
                [.. LastingBoard.All.Select(static board => board.Name), RaidSeason.Now(account)?.ContentId]
        )
        {
            if (name is null || account.Board(name) is not { Mine: { } mine } board)
                continue;
            board.Put(mine.First, mine.Second, ShownPlayer.Of(account, ShownPlayer.Read(mine.Text).Points).Text);
            stands = true;
        }
        return stands;
    }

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
