namespace Varnolo.Players.Profiles.Names;

internal static class ValidatorExtensions
{
    extension(Validator validator)
    {
        /// <summary>Another name for <see cref="Validator.State"/>.</summary>
        public ValidationState IsValid => validator.State;
    }
}
