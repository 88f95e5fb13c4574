namespace Server;

/// <summary>Helps to read requests.</summary>
static class Requests
{
    /// <summary>The enum value with exactly this name; null for anything else, including numbers.</summary>
    public static T? Named<T>(string name)
        where T : struct, Enum =>
        Enum.TryParse(name, out T value) && Enum.IsDefined(value) && $"{value}" == name ? value : null;

    /// <exception cref="RefusedException">The text doesn't fit.</exception>
    public static T ReadRequest<T>(this WireJson json, string text)
        where T : class, new() => json.Fill(new T(), text);

    /// <inheritdoc cref="ReadRequest"/>
    public static T Fill<T>(this WireJson json, T asked, string text)
        where T : class
    {
        try
        {
            if (text.Length > 0)
                json.ReadInto(text, asked);
        }
        catch (FormatException problem)
        {
            throw new RefusedException("INVALID_ARGUMENT", problem.Message);
        }
        return asked;
    }
}
