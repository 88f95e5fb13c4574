/// <summary>Something wrong in a content file, said so that whoever wrote the file can mend it.</summary>
public sealed record ContentMistake(string File, int Line, string Text)
{
    public override string ToString() => $"{File}:{Line}: {Text}";
}
