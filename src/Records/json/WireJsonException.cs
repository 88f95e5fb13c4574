/// <summary>A text that is no JSON, or doesn't fit the record it is meant for. The message names the place.</summary>
public sealed class WireJsonException(Type record, string problem, long place, Exception inner)
    : FormatException($"{record.Name} can't be read at byte {place}: {problem}", inner);
