/// <summary>The languages of the game, in the order in which they are offered. The numbers are stored.</summary>
public enum LanguageType
{
    Korean = 0,
    English = 1,
    ChineseSimplified = 2,
    ChineseTraditional = 3,
    Japanese = 4,
    Russian = 5,
    PortugueseBrazil = 6,
    PortuguesePortugal = 7,
    SpanishMexico = 8,
    SpanishSpain = 9,
    German = 10,
    French = 11,
    Italian = 12,
}
