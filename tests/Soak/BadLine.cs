using OutGame.Backend;

/// <summary>What a line does to those who play over it.</summary>
static class BadLine
{
    /// <summary>Lets some of what is sent come twice, late or never, for a while.</summary>
    /// <param name="lost">One answer in so many, and half as many wishes.</param>
    /// <param name="cut">One moment in so many has no line at all.</param>
    /// <param name="refused">Functions that the server refuses in one moment of ten.</param>
    public static void Trouble(SteppedLine line, Random chance, int lost, int cut, params string[] refused)
    {
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.3;
        line.LostAnswers = chance.Next(lost) == 0 ? 1 : 0;
        line.LostRequests = chance.Next(2 * lost) == 0 ? 1 : 0;
        line.IsCut = chance.Next(cut) == 0;
        line.IsRefusing = refused.Length > 0 && chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? refused : null;
    }

    /// <summary>Loses most answers of these functions, which games ask for again until one comes.</summary>
    public static void Lose(SteppedLine line, Random chance, params string[] troubled)
    {
        line.Troubled = troubled;
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.3;
        line.LostAnswers = chance.Next(3);
        line.LostRequests = chance.Next(6) == 0 ? 1 : 0;
    }

    /// <summary>All that is sent arrives once and at once.</summary>
    public static void Calm(SteppedLine line)
    {
        line.IsCut = false;
        line.IsDouble = false;
        line.IsRefusing = false;
        line.LostAnswers = 0;
        line.LostRequests = 0;
        line.DelaySeconds = 0;
        line.Troubled = null;
    }

    /// <summary>Makes the line cut, double, slow or lossy for the next moment, or all of that.</summary>
    public static void Vary(SteppedLine line, Random chance)
    {
        line.IsCut = chance.Next(8) == 0;
        line.IsDouble = chance.Next(4) == 0;
        line.LostAnswers = chance.Next(6) == 0 ? 1 : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() * 2 : 0;
    }

    /// <summary>
    /// Now and then makes a line in real time cut, double, slow or lossy, or calms it. For each step of a game.
    /// </summary>
    public static void MayChange(ServerLine line, Random chance)
    {
        if (chance.Next(60) == 0)
        {
            line.IsCut = chance.Next(3) == 0;
            line.IsDouble = chance.Next(3) == 0;
            line.DelaySeconds = chance.Next(3) * 0.02;
        }
        if (chance.Next(200) == 0)
            line.LostAnswers = 1;
    }

    /// <summary>Gives the line one lasting fault at most.</summary>
    /// <param name="mayCut">Nothing gets through, until somebody mends it.</param>
    public static void Disturb(SteppedLine line, Random chance, bool mayCut = false)
    {
        switch (chance.Next(mayCut ? 7 : 6))
        {
            case 0:
                line.LostAnswers = chance.Next(1, 3);
                break;
            case 1:
                line.LostRequests = chance.Next(1, 3);
                break;
            case 2:
                line.IsDouble = true;
                break;
            case 3:
                line.DelaySeconds = chance.NextDouble() * 5;
                break;
            case 4 or 5:
                // No fault this time.
                break;
            case 6:
                line.IsCut = true;
                break;
        }
    }
}
