/// <summary>
/// Lets this method be called by that name: `[Trial("--runs", "plays them")] static int Play(int runs, int seed = 1)`
/// is `Soak --runs 10`, and `--seed 3` fills the second. It answers 0, or 1 when something was wrong.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class TrialAttribute(string name, string about) : Attribute
{
    public string Name => name;
    public string About => about;
}
