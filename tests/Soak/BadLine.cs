/// <summary>What a line does to those who play over it, anew for each moment.</summary>
static class BadLine
{
    /// <summary>Some of what is sent comes twice, late or never.</summary>
    /// <param name="lost">One answer in so many, and half as many wishes.</param>
    /// <param name="cut">One moment in so many has no line at all.</param>
    /// <param name="refused">One moment in ten the server wants to hear nothing of these.</param>
    public static void Trouble(SteppedLine line, Random chance, int lost, int cut, params string[] refused)
    {
        (line.IsDouble, line.DelaySeconds) = (chance.Next(3) == 0, chance.Next(3) * 0.3);
        (line.LostAnswers, line.LostRequests) = (chance.Next(lost) == 0 ? 1 : 0, chance.Next(2 * lost) == 0 ? 1 : 0);
        line.IsCut = chance.Next(cut) == 0;
        line.IsRefusing = refused.Length > 0 && chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? refused : null;
    }

    /// <summary>For what is asked for again until it is answered: mostly it isn't.</summary>
    public static void Lose(SteppedLine line, Random chance, params string[] troubled)
    {
        line.Troubled = troubled;
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.3;
        (line.LostAnswers, line.LostRequests) = (chance.Next(3), chance.Next(6) == 0 ? 1 : 0);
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

    /// <summary>The line of the next moment: cut, double, slow, or with something lost.</summary>
    public static void Vary(SteppedLine line, Random chance)
    {
        (line.IsCut, line.IsDouble) = (chance.Next(8) == 0, chance.Next(4) == 0);
        (line.LostAnswers, line.LostRequests) = (chance.Next(6) == 0 ? 1 : 0, chance.Next(8) == 0 ? 1 : 0);
        line.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() * 2 : 0;
    }

    /// <summary>One fault at most, which lasts.</summary>
    public static void Disturb(SteppedLine line, Random chance)
    {
        switch (chance.Next(6))
        {
            case 0:
                line.LostAnswers = 1;
                break;
            case 1:
                line.LostRequests = 1;
                break;
            case 2:
                line.IsDouble = true;
                break;
            case 3:
                line.DelaySeconds = chance.NextDouble() * 3;
                break;
        }
    }
}
