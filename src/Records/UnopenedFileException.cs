/// <summary>
/// A file exists, but this program isn't allowed to use it. The player can change that, so the message says where it
/// lies.
/// </summary>
public sealed class UnopenedFileException(string file, Exception problem)
    : IOException($"{file} can't be opened: {problem.Message}", problem)
{
    public string File => file;
}
