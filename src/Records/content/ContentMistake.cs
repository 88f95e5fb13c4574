/// <summary>Something wrong in a content file, in words by which its author can mend it.</summary>
public sealed record ContentMistake(string File, int Line, string Text)
{
    public override string ToString() => $"{File}:{Line}: {Text}";
}
