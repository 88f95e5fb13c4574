/// <summary>The file breaks off here: what follows can't be understood.</summary>
sealed class ContentSyntaxException(int line, string text) : Exception(text)
{
    public int Line => line;
}
