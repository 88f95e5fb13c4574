/// <summary>What stands behind a command: words, switches like --silhouette and values like --cell 96.</summary>
sealed class Options
{
    readonly Dictionary<string, string> _values = [];

    public Options(string[] args, params string[] switches)
    {
        for (int i = 0; i < args.Length; i++)
            if (!args[i].StartsWith('-'))
                Words.Add(args[i]);
            else if (switches.Contains(args[i]))
                _values[args[i]] = "";
            else if (i + 1 < args.Length)
                _values[args[i]] = args[++i];
            else
                throw new FormatException($"{args[i]} needs a value.");
    }

    public List<string> Words { get; } = [];

    public bool Has(string name) => _values.ContainsKey(name);

    public string? Value(string name) => _values.GetValueOrDefault(name);
}
