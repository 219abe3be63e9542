/*
 * Carries just a message; its own type lets a catch clause single it out.
 */
namespace Varnolo.Save;

internal sealed class DataNotFoundException(string message) : Exception(message);
