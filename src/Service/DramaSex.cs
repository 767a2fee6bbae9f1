namespace Storvane.Service;

/// <summary>Whom a drama speaks to; everything but <see cref="Male"/> uses the female texts.</summary>
public enum DramaSex
{
    Female = 1,
    Male = 2,
    Other = 3,
}
