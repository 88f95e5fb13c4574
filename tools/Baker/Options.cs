/// <summary>What stands behind a command: words, switches like --silhouette and values like --cell 96.</summary>
sealed class Options
{
    readonly Dictionary<string, string> _values = [];

    /// <param name="valued">What a value follows.</param>
    public Options(string[] args, string[] switches, params string[] valued)
    {
        for (int i = 0; i < args.Length; i++)
            if (!args[i].StartsWith('-'))
                Words.Add(args[i]);
            else if (switches.Contains(args[i]))
                _values[args[i]] = "";
            else if (!valued.Contains(args[i]))
                throw new FormatException($"There is no option {args[i]} here.");
            else if (i + 1 < args.Length)
                _values[args[i]] = args[++i];
            else
                throw new FormatException($"{args[i]} needs a value.");
    }

    public List<string> Words { get; } = [];

    public bool Has(string name) => _values.ContainsKey(name);

    public string? Value(string name) => _values.GetValueOrDefault(name);
}
