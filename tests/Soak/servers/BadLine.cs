using OutGame.Backend;

/// <summary>
/// Makes the line between a game and its server bad in several ways: answers and requests are lost, late or doubled, or
/// nothing gets through.
/// </summary>
static class BadLine
{
    /// <summary>Chooses at random what the line does from now on. For trials that call it again and again.</summary>
    /// <param name="lost">One time in so many an answer is lost, and half as often a request.</param>
    /// <param name="cut">One time in so many nothing gets through.</param>
    /// <param name="refused">Functions that the server refuses one time in ten.</param>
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

    /// <summary>Loses most answers of these functions, which games ask again until they get one.</summary>
    public static void Lose(SteppedLine line, Random chance, params string[] troubled)
    {
        line.Troubled = troubled;
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.3;
        line.LostAnswers = chance.Next(3);
        line.LostRequests = chance.Next(6) == 0 ? 1 : 0;
    }

    /// <summary>Mends the line: everything arrives once and at once.</summary>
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

    /// <summary>Chooses at random whether the line is cut, double, slow or lossy. Several may come together.</summary>
    public static void Vary(SteppedLine line, Random chance)
    {
        line.IsCut = chance.Next(8) == 0;
        line.IsDouble = chance.Next(4) == 0;
        line.LostAnswers = chance.Next(6) == 0 ? 1 : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.DelaySeconds = chance.Next(3) == 0 ? chance.NextDouble() * 2 : 0;
    }

    /// <summary>
    /// Called in each step of a game that runs in real time: now and then changes what is wrong with its line.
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

    /// <summary>Gives the line at most one fault, which lasts until somebody mends it.</summary>
    /// <param name="mayCut">Whether the fault may be that nothing gets through at all.</param>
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
