/// <summary>A ticket that is good for one certain look of one hero.</summary>
public sealed class LookTicket
{
    public required ItemIDType ticket;
    public required PlayerType hero;

    /// <summary>Look 1 is the first.</summary>
    public required int look;
}
