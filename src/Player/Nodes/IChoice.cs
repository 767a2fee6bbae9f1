namespace Storvane.Player;

/// <summary>A description that chooses what to show by variables of the scene object.</summary>
public interface IChoice
{
    /// <summary>Whether there is something to show for a value of a variable; null when other variables choose.</summary>
    bool? Knows(string variable, string value);
}
