/// <summary>A text that is no JSON, or doesn't fit the record it is meant for. The message names the place.</summary>
public sealed class WireJsonException(Type record, string problem, long place, Exception? inner = null)
    : FormatException($"{record.Name} can't be read at byte {place}: {problem}", inner)
{
    /// <summary>Bytes from the start of the text.</summary>
    public long Place => place;
}
