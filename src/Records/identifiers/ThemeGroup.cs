/// <summary>The look and difficulty that several stages share.</summary>
public enum ThemeGroup
{
    None = 0,
    Theme1 = 1,
    Theme2 = 2,
    Theme3 = 3,
    Theme4 = 4,
}
