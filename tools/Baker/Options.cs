/// <summary>The arguments of a command: words, switches such as --silhouette, and values such as --cell 96.</summary>
sealed class Options
{
    readonly Dictionary<string, string> _values = [];

    /// <param name="valued">The options that a value follows.</param>
    public Options(string[] args, string[] switches, params string[] valued)
    {
        // The option whose value comes next.
        string? open = null;
        foreach (string word in args)
            if (open is not null)
            {
                _values[open] = word;
                open = null;
            }
            else if (!word.StartsWith('-'))
                Words.Add(word);
            else if (switches.Contains(word))
                _values[word] = "";
            else if (valued.Contains(word))
                open = word;
            else
                throw new FormatException($"There is no option {word} here.");
        if (open is not null)
            throw new FormatException($"{open} needs a value.");
    }

    public List<string> Words { get; } = [];

    public bool Has(string name) => _values.ContainsKey(name);

    public string? Value(string name) => _values.GetValueOrDefault(name);
}
