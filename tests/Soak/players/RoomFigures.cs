/// <summary>The figures of all visits to one floor, with one hero or in one room.</summary>
sealed class RoomFigures
{
    /// <summary>How many heroes got here without having fallen before.</summary>
    public int Reached { get; set; }

    /// <summary>How many heroes fell here for the first time.</summary>
    public int Ended { get; set; }

    public int Entered { get; set; }
    public int Falls { get; set; }

    /// <summary>How many heroes fell here at least once.</summary>
    public int FellIn { get; set; }
    public int Unhurt { get; set; }
    public int Stuck { get; set; }
    public double Seconds { get; set; }

    /// <summary>
    /// How many times stronger the hero's attack was than at the start of the run, summed over all visits.
    /// </summary>
    public double Growth { get; set; }

    /// <summary>How much health was lost, in whole health bars.</summary>
    public double Lost { get; set; }

    /// <summary>Counts a visit in which the hero fell that many times.</summary>
    public void Count(int falls)
    {
        Entered++;
        Falls += falls;
        if (falls > 0)
            FellIn++;
    }

    public static RoomFigures Sum(IEnumerable<RoomFigures> all)
    {
        var sum = new RoomFigures();
        foreach (RoomFigures one in all)
        {
            sum.Reached += one.Reached;
            sum.Ended += one.Ended;
            sum.Entered += one.Entered;
            sum.Falls += one.Falls;
            sum.FellIn += one.FellIn;
            sum.Unhurt += one.Unhurt;
            sum.Stuck += one.Stuck;
            sum.Seconds += one.Seconds;
            sum.Growth += one.Growth;
            sum.Lost += one.Lost;
        }
        sum.Seconds = Math.Round(sum.Seconds, 1);
        sum.Growth = Math.Round(sum.Growth, 1);
        sum.Lost = Math.Round(sum.Lost, 2);
        return sum;
    }
}
