/// <summary>A file is there, and this program may not use it. Its player can help, so he reads where it lies.</summary>
public sealed class UnopenedFileException(string file, Exception problem)
    : IOException($"{file} can't be opened: {problem.Message}", problem)
{
    public string File => file;
}
